/** The model codes that a panel's `model` holds. */
export enum LoadCenterModelType {
  /** The panel's hub. */
  QHB = 'QHB',
}

export function isLoadCenterModelType(model: unknown): boolean {
  return model === LoadCenterModelType.QHB;
}
