/** A clock time on its way to the picker and back. */
export class TimeDateContext {
  /** The time chosen last. */
  timeDate: string;

  constructor(
    readonly inputDate: string,
    readonly period: string,
  ) {
    this.timeDate = inputDate;
  }

  /** "start" or "end" */
  get startOrEndPeriod(): string {
    return this.period;
  }
}
