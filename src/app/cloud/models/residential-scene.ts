/*
 * Describes a named scene with its room's id and its actions, and makes the record class of the
 * same name.
 */
import { recordClass } from './record-class';
import type { ResidentialAction } from './residential-action';

/** A scene of one room. */
export interface ResidentialScene {
  id: number;
  name: string;
  customIcon?: string | null;
  residentialRoomId?: number;
  residentialActions?: ResidentialAction[];
}

export const ResidentialScene = recordClass<ResidentialScene>('ResidentialScene');
