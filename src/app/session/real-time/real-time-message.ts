export type ModelId = number | string;

export enum RealTimeMessageType {
  status = 'status',
  challenge = 'challenge',
  notification = 'notification',
}

export enum RealTimeStatus {
  notReady = 'not ready',
  ready = 'ready',
}

export enum RealTimeNotificationEvent {
  saved = 'saved',
  deleted = 'deleted',
}

export enum RealTimeSubscriptionMessageType {
  open = 'subscribe',
  close = 'unsubscribe',
}

export enum RealTimeError {
  INVALID_INSTANCE = 'INVALID_INSTANCE',
  UNKNOWN_TYPE = 'UNKNOWN_TYPE',
}

/** What the cloud tells about one record; `data` holds the attributes of a saved one. */
export interface RealTimeNotification {
  event: RealTimeNotificationEvent;
  modelName: string;
  modelId: ModelId;
  data?: unknown;
}

/** A frame from the cloud. Only `type` says what it is; every other member may be missing. */
export interface RealTimeFrame {
  type?: RealTimeMessageType;
  status?: RealTimeStatus;
  notification?: RealTimeNotification;
}

type MaybeFrame = RealTimeFrame | null | undefined;

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null;

export const RealTimeMessage = {
  isMessageType: (frame: MaybeFrame, type: RealTimeMessageType) => frame?.type === type,
  isStatus: (frame: MaybeFrame, status: RealTimeStatus) =>
    RealTimeMessage.isMessageType(frame, RealTimeMessageType.status) && frame?.status === status,
  isReadyStatus: (frame: MaybeFrame) => RealTimeMessage.isStatus(frame, RealTimeStatus.ready),
  isNotReadyStatus: (frame: MaybeFrame) => RealTimeMessage.isStatus(frame, RealTimeStatus.notReady),
  isChallenge: (frame: MaybeFrame) => RealTimeMessage.isMessageType(frame, RealTimeMessageType.challenge),
  isNotification: (frame: MaybeFrame): frame is RealTimeFrame & { notification: RealTimeNotification } =>
    RealTimeMessage.isMessageType(frame, RealTimeMessageType.notification) && isRecord(frame?.notification),

  /** Throws for anything that is no JSON text. */
  parse: (event: { data?: unknown }): RealTimeFrame | null => JSON.parse(event.data as string),
};

export const RealTimeNotification = {
  isEventType: (notification: RealTimeNotification, event: RealTimeNotificationEvent) => notification.event === event,
  isSave: (notification: RealTimeNotification) =>
    notification.event === RealTimeNotificationEvent.saved && isRecord(notification.data),
  isDelete: (notification: RealTimeNotification) => notification.event === RealTimeNotificationEvent.deleted,

  /** The notified id wins over an id inside the attributes. */
  toModel: (notification: RealTimeNotification): { id: ModelId } => ({
    ...(notification.data as object),
    id: notification.modelId,
  }),
};
