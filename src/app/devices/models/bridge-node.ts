/** Command and outcome of an operation on a two-wire device, in its bridge's `nodeEnrollState`. */
export enum BridgeNodeEnrollState {
  IDLE = 0,
  ENROLL = 1,
  REMOVE = 2,
  STARTED = 3,
  SUCCEEDED = 4,
  FAILED = 5,
}
