/*
 * Turns a plain text table into the list of time zones offered for a residence. The table has one
 * zone to a line, its fields parted by single spaces, and the chain at the end parses it once,
 * when the module loads. Table order is kept, so the list runs by id and not by offset. The
 * offsets are fixed text: nothing here works them out from the id or shifts them for daylight
 * saving. To add or rename a zone, edit the table; the count in the spec has to follow.
 */
import type { ResidenceTimezone } from '../../cloud/models/residence';

/** IANA name, offset from Greenwich, and the place where the last part of the name doesn't tell it. */
const zones = `
America/Anchorage -09:00 Alaska Time
America/Araguaina -03:00
America/Argentina/Buenos_Aires -03:00
America/Asuncion -03:00
America/Bahia -03:00 Salvador
America/Barbados -04:00
America/Belem -03:00
America/Belize -06:00
America/Boa_Vista -04:00
America/Bogota -05:00
America/Campo_Grande -03:00
America/Cancun -05:00 America Cancun
America/Caracas -04:30
America/Cayenne -03:00
America/Cayman -05:00
America/Chicago -06:00 Central Time
America/Costa_Rica -06:00
America/Cuiaba -03:00
America/Curacao -04:00
America/Danmarkshavn +00:00
America/Dawson_Creek -07:00 Mountain Time - Dawson Creek
America/Denver -07:00 Mountain Time
America/Edmonton -07:00 Mountain Time - Edmonton
America/El_Salvador -06:00
America/Fortaleza -03:00
America/Godthab -03:00
America/Grand_Turk -04:00
America/Guatemala -06:00
America/Guayaquil -05:00
America/Guyana -04:00
America/Halifax -04:00 Atlantic Time - Halifax
America/Havana -05:00
America/Hermosillo -07:00 Mountain Time - Hermosillo
America/Iqaluit -05:00 Eastern Time - Iqaluit
America/Jamaica -05:00
America/La_Paz -04:00
America/Lima -05:00
America/Los_Angeles -08:00 Pacific Time
America/Maceio -03:00
America/Managua -06:00
America/Manaus -04:00
America/Martinique -04:00
America/Mazatlan -07:00 Mountain Time - Chihuahua, Mazatlan
America/Mexico_City -06:00 Central Time - Mexico City
America/Miquelon -03:00
America/Montevideo -03:00
America/Nassau -05:00
America/New_York -05:00 Eastern Time
America/Noronha -02:00
America/Panama -05:00
America/Paramaribo -03:00
America/Phoenix -07:00 Mountain Time - Arizona
America/Port-au-Prince -05:00
America/Port_of_Spain -04:00
America/Porto_Velho -04:00
America/Puerto_Rico -04:00
America/Recife -03:00
America/Regina -06:00 Central Time - Regina
America/Rio_Branco -05:00
America/Santiago -03:00
America/Santo_Domingo -04:00
America/Sao_Paulo -02:00
America/Scoresbysund -01:00
America/St_Johns -03:30 Newfoundland Time - St. Johns
America/Tegucigalpa -06:00 Central Time - Tegucigalpa
America/Thule -04:00
America/Tijuana -08:00 Pacific Time - Tijuana
America/Toronto -05:00 Eastern Time - Toronto
America/Vancouver -08:00 Pacific Time - Vancouver
America/Whitehorse -08:00 Pacific Time - Whitehorse
America/Winnipeg -06:00 Central Time - Winnipeg
America/Yellowknife -07:00 Mountain Time - Yellowknife
Atlantic/Azores -01:00
Atlantic/Bermuda -04:00
Atlantic/Canary +00:00 Canary Islands
Atlantic/Cape_Verde -01:00
Atlantic/Faroe +00:00 Faeroe
Atlantic/Reykjavik +00:00
Atlantic/South_Georgia -02:00
Atlantic/Stanley -03:00
Etc/GMT +00:00 GMT (no daylight saving)
Europe/Amsterdam +01:00
Europe/Andorra +01:00
Europe/Athens +02:00
Europe/Belgrade +01:00 Central European Time - Belgrade
Europe/Berlin +01:00
Europe/Brussels +01:00
Europe/Bucharest +02:00
Europe/Budapest +01:00
Europe/Chisinau +02:00
Europe/Copenhagen +01:00
Europe/Dublin +00:00
Europe/Gibraltar +01:00
Europe/Helsinki +02:00
Europe/Istanbul +02:00
Europe/Kaliningrad +02:00 Moscow-01 - Kaliningrad
Europe/Kiev +02:00
Europe/Lisbon +00:00
Europe/London +00:00
Europe/Luxembourg +01:00
Europe/Madrid +01:00
Europe/Malta +01:00
Europe/Minsk +03:00
Europe/Monaco +01:00
Europe/Moscow +03:00 Moscow+00 - Moscow
Europe/Oslo +01:00
Europe/Paris +01:00
Europe/Prague +01:00 Central European Time - Prague
Europe/Riga +02:00
Europe/Rome +01:00
Europe/Samara +04:00 Moscow+01 - Samara
Europe/Sofia +02:00
Europe/Stockholm +01:00
Europe/Tallinn +02:00
Europe/Tirane +01:00
Europe/Vienna +01:00
Europe/Vilnius +02:00
Europe/Warsaw +01:00
Europe/Zurich +01:00
Pacific/Apia +14:00
Pacific/Auckland +13:00
Pacific/Chuuk +10:00 Truk
Pacific/Easter -05:00 Easter Island
Pacific/Efate +11:00
Pacific/Enderbury +13:00
Pacific/Fakaofo +13:00
Pacific/Fiji +13:00
Pacific/Funafuti +12:00
Pacific/Galapagos -06:00
Pacific/Gambier -09:00
Pacific/Guadalcanal +11:00
Pacific/Guam +10:00
Pacific/Honolulu -10:00 Hawaii Time
Pacific/Kiritimati +14:00
Pacific/Kosrae +11:00
Pacific/Kwajalein +12:00
Pacific/Majuro +12:00
Pacific/Marquesas -09:30
Pacific/Nauru +12:00
Pacific/Niue -11:00
Pacific/Norfolk +11:00
Pacific/Noumea +11:00
Pacific/Pago_Pago -11:00
Pacific/Palau +09:00
Pacific/Pitcairn -08:00
Pacific/Pohnpei +11:00 Ponape
Pacific/Port_Moresby +10:00
Pacific/Rarotonga -10:00
Pacific/Tahiti -10:00
Pacific/Tarawa +12:00
Pacific/Tongatapu +13:00
Pacific/Wake +12:00
Pacific/Wallis +12:00`;

/** The zones that people can choose for a residence. */
export const timeZones: readonly ResidenceTimezone[] = zones
  .trim()
  .split('\n')
  .map((zone) => {
    // The first two fields are the id and the offset; whatever follows is the place, cut into
    // words. "America/Denver -07:00 Mountain Time" gives the id, "-07:00" and ["Mountain",
    // "Time"]. A doubled space would put an empty string where the offset belongs, and an indented
    // line would lose its id the same way. The trim before the split drops the line break after
    // the opening backtick, which would otherwise become a zone with an empty id.
    const [id, offset, ...place] = zone.split(' ');
    // Joining no words gives an empty string, which is falsy, so the id steps in. Its last part is
    // taken however many parts there are: "America/Argentina/Buenos_Aires" becomes "Buenos Aires".
    // Hyphens stay, as in "Port-au-Prince". A place must be written in the table where this result
    // won't do, as for Cancun, which would otherwise read "Cancun" and not "America Cancun".
    const name = place.join(' ') || id.split('/').at(-1)!.replaceAll('_', ' ');
    // The sign comes with the offset from the table, so zero reads "(GMT+00:00)". The id stays
    // untouched, underscores included, since it is the IANA name; the name is for display.
    return { id, name: `(GMT${offset}) ${name}` };
  });
