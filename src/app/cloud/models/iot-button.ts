import { recordClass } from './record-class';

export interface IotButtonAction {
  triggerType: number;
  actionType: number;
  commandType: number;
  address: string;
  parameters: { parameterValue: number; parameterType: number }[];
}

/** One button of a four-button controller. */
export interface IotButton {
  id: number;
  iotSwitchId: number;
  /** position on the controller */
  number: number;
  text: string;
  /** Only the first one counts. */
  iotButtonActions: IotButtonAction[];
}

export const IotButton = recordClass<IotButton>('IotButton');
