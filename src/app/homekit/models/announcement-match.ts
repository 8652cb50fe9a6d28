import { isPopulatedString } from '../../core/util/values';

interface Named {
  name: string;
  customName: string | undefined;
}

const namesOf = ({ name, customName }: Named) => [name, customName].filter(isPopulatedString);

/**
 * Whether a service on the local network is this accessory's. Devices add a suffix to their name, so a name need only be
 * part of the announced one. But "Table Lamp 0A01" is not "Lamp" where a "Table Lamp" is known.
 */
export function isAnnouncementOf(serviceName: string, accessory: Named, others: readonly Named[]): boolean {
  return namesOf(accessory).some((name) => {
    const longerNames = others.flatMap(namesOf).filter((other) => other !== name && other.includes(name));
    return longerNames.reduce((rest, longer) => rest.replaceAll(longer, '\0'), serviceName).includes(name);
  });
}
