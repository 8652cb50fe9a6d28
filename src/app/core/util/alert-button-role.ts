/** What a dialog's button means, and how a dialog closed by it reports itself dismissed. */
export enum AlertButtonRole {
  CONFIRM = 'confirm',
  CANCEL = 'cancel',
}
