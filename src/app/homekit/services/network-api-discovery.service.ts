import { Injectable } from '@angular/core';
import { finalize, Observable, tap } from 'rxjs';
import { zeroconf, ZeroconfEvent } from '../../core/platform/plugins/zeroconf';
import { getLoggerForName } from '../../core/util/logging';
import { jsonStringifySafe } from '../../core/util/values';

const logger = getLoggerForName('NetworkApiDiscoveryService');

/** Finds services on the local network. HomeKit itself tells no addresses. */
@Injectable({ providedIn: 'root' })
export class NetworkApiDiscoveryService {
  static readonly homeKitAccessoryServiceType = '_hap._tcp.';

  scanForHomeKitAccessoryServices(): Observable<ZeroconfEvent> {
    logger.debug('scanForHomeKitAccessoryServices()');
    return this.scanNetworkServices(NetworkApiDiscoveryService.homeKitAccessoryServiceType);
  }

  /** Never ends by itself. Each subscription starts a watch and stops it. */
  scanNetworkServices(type: string, domain = 'local.'): Observable<ZeroconfEvent> {
    logger.debug('scanNetworkServices(): ', type, domain);
    return zeroconf.watch({ type, domain }).pipe(
      tap((event) => logger.debug('scanNetworkServices() NEXT: ', jsonStringifySafe(event, null, '\t'))),
      finalize(() => {
        zeroconf
          .unwatch({ type, domain })
          .catch((error) => logger.warn(`could not stop watching ${type} in ${domain}: `, error));
      }),
    );
  }
}
