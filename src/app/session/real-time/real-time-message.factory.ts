/*
 * Builds cloud messages in layers: a notification goes into a frame, the frame becomes JSON text,
 * and the text becomes the `data` of a socket event. The result has the shape that
 * `RealTimeMessage.parse` reads, so it can take the same way as a frame from the socket.
 */
import {
  ModelId,
  RealTimeMessageType,
  RealTimeNotification,
  RealTimeNotificationEvent,
  RealTimeStatus,
} from './real-time-message';

const { status, notification } = RealTimeMessageType;

/** Builds the message events of the cloud, for transports that stand in for the socket. */
export class RealTimeMessageFactory {
  static createSocketMessage(data: unknown, type = 'message', target: unknown = 0) {
    return { type, data, target };
  }

  static createSocketMessageData(type: string, statusText?: string, notice?: RealTimeNotification) {
    return { type, status: statusText, notification: notice };
  }

  /**
   * JSON leaves out undefined members: a ready status becomes
   * `{"type":"status","status":"ready"}`.
   */
  static createSerializedSocketMessageData(type: string, statusText?: string, notice?: RealTimeNotification) {
    return JSON.stringify(this.createSocketMessageData(type, statusText, notice));
  }

  static createStatusSocketMessage(statusText: RealTimeStatus) {
    return this.createSocketMessage(this.createSerializedSocketMessageData(status, statusText));
  }

  static createReadyEventSocketMessage() {
    return this.createStatusSocketMessage(RealTimeStatus.ready);
  }

  static createRealTimeNotification(
    event: RealTimeNotificationEvent,
    modelName: string,
    modelId: ModelId,
    data: unknown,
  ): RealTimeNotification {
    return { event, modelName, modelId, data };
  }

  static createRealTimeSaveNotification(modelName: string, modelId: ModelId, data: unknown) {
    return this.createRealTimeNotification(RealTimeNotificationEvent.saved, modelName, modelId, data);
  }

  static createRealTimeSaveNotificationSocketMessage(modelName: string, modelId: ModelId, data: unknown) {
    const notice = this.createRealTimeSaveNotification(modelName, modelId, data);
    // The ready status in this frame does not mark the connection ready, since `isReadyStatus`
    // also wants the type `status`.
    return this.createSocketMessage(this.createSerializedSocketMessageData(notification, RealTimeStatus.ready, notice));
  }
}
