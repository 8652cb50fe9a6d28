import { createEnumSanitizer } from '../../core/util/values';

/** Where the person wants to go from the troubleshooting modal. */
export enum EnrollmentTroubleshootingAction {
  NONE = 'NONE',
  SHOW_ENROLLMENT_MODE_HELP = 'SHOW_ENROLLMENT_MODE_HELP',
  CONTACT_SUPPORT = 'CONTACT_SUPPORT',
}

export const sanitizeEnrollmentTroubleshootingAction = createEnumSanitizer(
  EnrollmentTroubleshootingAction,
  EnrollmentTroubleshootingAction.NONE,
);
