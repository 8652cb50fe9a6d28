export { replyOrFound, replyTo as cloudCall } from '../core/util/timed-request';
