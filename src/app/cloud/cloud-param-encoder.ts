import { HttpParameterCodec } from '@angular/common/http';

/** Escapes more than the framework's own codec does: "+", "@", ":" and the like are data here. */
export class CloudParamEncoder implements HttpParameterCodec {
  encodeKey(key: string): string {
    return encodeURIComponent(key);
  }

  encodeValue(value: string): string {
    return encodeURIComponent(value);
  }

  decodeKey(key: string): string {
    return decodeURIComponent(key);
  }

  decodeValue(value: string): string {
    return decodeURIComponent(value);
  }
}
