/** Whether somebody is at home; the cloud keeps it as a residence's `status`. */
export enum ResidenceOccupancyStatus {
  HOME = 'HOME',
  AWAY = 'AWAY',
}

/** Anything but "AWAY" counts as home, also a residence that never had a status. */
export function sanitizeResidenceOccupancyStatus(status: unknown): ResidenceOccupancyStatus {
  return status === ResidenceOccupancyStatus.AWAY ? ResidenceOccupancyStatus.AWAY : ResidenceOccupancyStatus.HOME;
}

export function toggleResidenceOccupancyStatus(status: unknown): ResidenceOccupancyStatus {
  return sanitizeResidenceOccupancyStatus(status) === ResidenceOccupancyStatus.AWAY
    ? ResidenceOccupancyStatus.HOME
    : ResidenceOccupancyStatus.AWAY;
}
