/*
 * Lets tests steer the simulated hardware through requests. `controlHardware` turns method and
 * path into one key, checks the body, and then changes the `Hardware` it was given or reads from
 * it. Failed checks and unknown ids leave as a thrown `Refusal` with status 400 or 404.
 */
import { Refusal } from '../refusal.ts';
import type { Device } from './device.ts';
import { isRecord } from './exchange.ts';
import type { Hardware } from './hardware.ts';

function demand(condition: unknown, message: string): asserts condition {
  if (!condition) throw new Refusal(400, message);
}

export function findDevice(hardware: Hardware, id: unknown): Device {
  const device = hardware.device(id);
  if (!device) throw new Refusal(404, `There is no device "${id}".`);
  return device;
}

/** Answers a request to "/test/hardware"; `path` is what follows that. */
export function controlHardware(hardware: Hardware, method: string, path: string[], body: any): unknown {
  const [collection, id, ...rest] = path;
  const overview = () => {
    const { speed, networks, devices, phones } = hardware;
    return { speed, networks, devices, phones: [...phones.values()] };
  };
  demand(method !== 'POST' || isRecord(body), 'The body has to be a record.');

  // The second path part becomes ":id", so GET with devices/speaker/received gives "GET devices
  // :id received". Missing parts drop out.
  switch ([method, collection, id && ':id', ...rest].filter(Boolean).join(' ')) {
    case 'GET':
      return overview();
    case 'POST': {
      const { speed = hardware.speed, networks = hardware.networks } = body;
      // Durations are divided by the speed, hence no zero. Both checks come before the first
      // assignment, so a refused body changes nothing.
      demand(typeof speed === 'number' && speed > 0, 'The speed is a number above 0.');
      demand(
        Array.isArray(networks) && networks.every((each) => typeof each?.ssid === 'string'),
        'Networks need SSIDs.',
      );
      hardware.speed = speed;
      // Members that the body gives override these defaults; `rssi` has none.
      hardware.networks = networks.map((each) => {
        return { password: '', securityType: [each.password ? 'psk' : 'open'], hasInternet: true, ...each };
      });
      hardware.onAirChanged();
      for (const phone of hardware.phones.values()) phone.join(phone.ssid);
      return overview();
    }
    case 'POST devices':
      return hardware.add(body);
    case 'GET devices :id':
      return findDevice(hardware, id);
    case 'POST devices :id': {
      const device = findDevice(hardware, id);
      // The kind picked the class of the object in `add`, and `change` updates only its stored
      // state.
      demand(!('kind' in body), 'A device keeps its kind.');
      device.change(body);
      return device;
    }
    case 'GET devices :id received':
      return findDevice(hardware, id).received;
    case 'DELETE devices :id received':
      findDevice(hardware, id).received = [];
      return {};
    case 'POST phones :id': {
      const phone = hardware.phones.get(id);
      if (!phone) throw new Refusal(404, `There is no phone "${id}".`);
      phone.staysOffline = body.staysOffline ?? phone.staysOffline;
      // Null is passed on to `join`; only a missing `ssid` keeps the present one.
      phone.join(body.ssid === undefined ? phone.ssid : body.ssid);
      return phone;
    }
    case 'POST homes :id':
      return hardware.homeKit.saveHome(id, body);
    case 'DELETE homes :id':
      hardware.homeKit.deleteHome(id);
      return {};
    case 'POST faults':
      demand(body.path && typeof body.path === 'string', 'A fault needs a path.');
      // Called for its 404 when the device is unknown.
      findDevice(hardware, body.device);
      // `takeFault` counts `times` down to 0. Without a number the count would be NaN, and the
      // fault would never be used up.
      hardware.faults.push({ ...body, times: body.times ?? 1 });
      return {};
    default:
      throw new Refusal(404, `There is no test control ${method} hardware/${path.join('/')}.`);
  }
}
