import { recordClass } from './record-class';

export interface UserFeedback {
  id?: number;
  message: string;
  allowResponse: boolean;
  /** "FeedbackReport" or "ProblemReport" */
  category: string;
  /** empty when no log was sent along */
  appLogUrl: string;
}

export const UserFeedback = recordClass<UserFeedback>('UserFeedback');
