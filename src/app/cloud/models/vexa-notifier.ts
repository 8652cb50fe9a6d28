import { recordClass } from './record-class';

/** Sends a residence's notices by mail. */
export interface VexaNotifier {
  id: number;
  name: string;
  enabled?: boolean;
}

export const VexaNotifier = recordClass<VexaNotifier>('VexaNotifier');
