/** How an editing modal ended. */
export enum ModalResultAction {
  CANCELED = 'CANCELED',
  SAVED = 'SAVED',
  DELETED = 'DELETED',
}

/** What an editing modal closes with: the edited record, or the untouched one when it was cancelled. */
export interface ModalResult<T> {
  action: ModalResultAction;
  modelChanges: T;
}

export const toModalResult = <T>(action: ModalResultAction, modelChanges: T): ModalResult<T> => ({
  action,
  modelChanges,
});
