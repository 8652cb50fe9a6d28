import { inject } from '@angular/core';
import { Routes } from '@angular/router';
import { AppSessionService } from '../../session/app-session.service';
import { PageHomeService } from '../services/page-home.service';
import { guarded } from './guarded';

/** Pages about the things of one home: the browser's back button doesn't lead to them while another one is chosen. */
export function closedInOtherHome(routes: Routes): Routes {
  return guarded(routes, ({ data }) => {
    const home = inject(PageHomeService).homeBehind;
    return home === undefined || home === inject(AppSessionService).residenceId || !!data['followsHome'];
  });
}
