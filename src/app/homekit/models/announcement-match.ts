import { isPopulatedString } from '../../core/util/values';

interface Named {
  name: string;
  customName: string | undefined;
}

interface Sought extends Named {
  isHarlundAccessory: boolean;
  serialSuffix: string;
}

const namesOf = ({ name, customName }: Named) => [name, customName].filter(isPopulatedString);

/** The maker's devices end their announcement with their serial's suffix, which tells those of one name apart. */
function hasForeignSuffix(serviceName: string, accessory: Sought): boolean {
  if (!accessory.isHarlundAccessory || !accessory.serialSuffix || namesOf(accessory).includes(serviceName))
    return false;
  const suffix = / ([0-9A-F]{4})$/.exec(serviceName)?.[1];
  return !!suffix && suffix !== accessory.serialSuffix;
}

/**
 * Whether a service on the local network is this accessory's. Devices add a suffix to their name, so a name need only be
 * part of the announced one. But "Table Lamp 0A01" is not "Lamp" where a "Table Lamp" is known.
 */
export function isAnnouncementOf(serviceName: string, accessory: Sought, others: readonly Named[]): boolean {
  if (hasForeignSuffix(serviceName, accessory)) return false;
  return namesOf(accessory).some((name) => {
    const longerNames = others.flatMap(namesOf).filter((other) => other !== name && other.includes(name));
    return longerNames.reduce((rest, longer) => rest.replaceAll(longer, '\0'), serviceName).includes(name);
  });
}
