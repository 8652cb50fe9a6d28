import { recordClass } from './record-class';
import type { ResidentialAction } from './residential-action';

export interface ScheduleTime {
  /** "ABSOLUTE", "SUNRISE" or "SUNSET" */
  timeType: string;
  hour: number;
  /** With the sun's time types: the offset, from -120 to 120. */
  minute: number;
  /** true: as if there were none */
  disabled?: boolean;
}

export interface ResidentialSchedule extends ScheduleTime {
  id: number;
  name: string | null;
  disabled: boolean;
  /** 255 is every month, every day of the month */
  month: number;
  date: number;
  /** Sunday first */
  dayOfWeek: boolean[];
  endTime: ScheduleTime | null;
  residenceId: number;
  position?: number;
  residentialActions?: ResidentialAction[];
}

export const ResidentialSchedule = recordClass<ResidentialSchedule>('ResidentialSchedule');
