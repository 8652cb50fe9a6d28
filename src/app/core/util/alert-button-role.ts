/** The roles of buttons in dialogs and modals. Everything but CONFIRM counts as a refusal. */
export enum AlertButtonRole {
  CONFIRM = 'confirm',
  CANCEL = 'cancel',
}
