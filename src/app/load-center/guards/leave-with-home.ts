import { inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { filter, Observable, tap } from 'rxjs';
import { AppSessionService } from '../../session/app-session.service';

/** A panel's page subscribes while it shows: the menu of a large screen can choose a home that the panel is no part of. */
export function leaveWithHome(): Observable<unknown> {
  const session = inject(AppSessionService);
  const navigation = inject(NavController);
  return session.onResidenceChange.pipe(
    filter(() => session.didBootstrap),
    tap(() => void navigation.navigateBack('/landing-tabs/devices')),
  );
}
