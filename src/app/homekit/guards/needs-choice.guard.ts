import { inject } from '@angular/core';
import { CanActivateFn, Router } from '@angular/router';
import { HomekitEnrollmentContextService } from '../services/homekit-enrollment-context.service';

/** After a reload, or by a typed address, a step lacks what the earlier ones chose: the wizard starts over. */
export const needsChoice = (choice: (context: HomekitEnrollmentContextService) => unknown): CanActivateFn[] => [
  () =>
    !!choice(inject(HomekitEnrollmentContextService)) ||
    inject(Router).parseUrl('/homekit/enrollment/device-type-selection'),
];
