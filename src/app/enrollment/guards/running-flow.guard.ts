import { inject } from '@angular/core';
import { CanActivateFn, Router, Routes } from '@angular/router';
import { VantraSmartEnrollmentContextService } from '../services/vantra-smart-enrollment-context.service';

const isFlowRunning: CanActivateFn = () =>
  inject(VantraSmartEnrollmentContextService).isFlowRunning ||
  inject(Router).parseUrl('/enrollment/device-type-selection');

/** Steps that mean nothing without their flow: after a reload, or by a typed address, the set-up begins anew. */
export function withinFlow(steps: Routes): Routes {
  return steps.map((step) => ({ ...step, canActivate: [isFlowRunning] }));
}
