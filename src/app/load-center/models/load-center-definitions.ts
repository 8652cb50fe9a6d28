/*
 * Holds the wording, and for some tables the severity, of the values that panels report, and
 * offers functions to look them up. Small builders make the entries, and a table's name is then
 * bound to a text or level function, so each exported function needs only the value. All of them
 * go through one lookup that finds own entries by exact spelling. An unknown value is handed back
 * instead of raising an error, so a value that is new to the app still shows up as something
 * readable.
 */
import { pageLanguage } from '../../core/util/language';

export type NotificationLevel = 'ERROR' | 'WARNING' | 'INFO';

interface Definition {
  /**
   * Left out by `plain`; a level function then answers with the value itself.
   */
  level?: NotificationLevel;
  /**
   * English is required because the lookup falls back on it; any other language may be missing.
   */
  texts: { en: string } & Partial<Record<string, string>>;
}

/**
 * The values that a panel writes into one member of a record. Pages show the states of breakers and panels; the rest is
 * for developers.
 */
interface DefinitionTable {
  /**
   * Names one of the table's own entries. The text and level functions do not put it in place of
   * an unknown value; they return that value.
   */
  default?: string;
  /**
   * The keys are matched exactly, upper and lower case included: "ManualON" is found, "manualon"
   * is not.
   */
  entries: Record<string, Definition>;
}

/**
 * A translation that is not given repeats the English text, so `plain('AFCI')` holds "AFCI" under
 * en, fr and es alike.
 */
const plain = (en: string, fr = en, es = en): Definition => ({ texts: { en, fr, es } });
/**
 * Fixes the level first and then takes the same texts as `plain`: `info('Normal')` gives the level
 * INFO and "Normal" in three languages.
 */
const leveled =
  (level: NotificationLevel) =>
  (...texts: Parameters<typeof plain>) => ({ level, ...plain(...texts) });
/**
 * The names are matched to the levels by position, so both lists must keep the same order.
 */
const [error, warning, info] = [leveled('ERROR'), leveled('WARNING'), leveled('INFO')];

/**
 * `satisfies` checks every table against DefinitionTable yet keeps the tables' names in the type.
 * A plain annotation with that Record would widen the names to string, and TableName would no
 * longer catch a misspelt one.
 */
export const LoadCenterDefinitions = {
  breakerCurrentState: {
    default: 'UNDEFINED',
    entries: {
      UNDEFINED: error('UNDEFINED', 'NON DÉFINI', 'SIN DEFINIR'),
      AFCIMiswire: error(
        'Possible miswire condition detected.  Please consult an electrical professional or contact Harlund Technical Services.',
        'Erreur de câblage possible. Consultez un électricien ou communiquez avec le service technique de Harlund.',
        'Posible error de cableado. Consulta a un electricista o comunícate con el servicio técnico de Harlund.',
      ),
      AFCIParallelFault: warning('Arc-Fault Trip', 'Déclenché par défaut d’arc', 'Disparo por falla de arco'),
      AFCISerialArc5AFault: warning('Arc-Fault Trip', 'Déclenché par défaut d’arc', 'Disparo por falla de arco'),
      AFCISerialArc10AFault: warning('Arc-Fault Trip', 'Déclenché par défaut d’arc', 'Disparo por falla de arco'),
      AFCISerialArc15AFault: warning('Arc-Fault Trip', 'Déclenché par défaut d’arc', 'Disparo por falla de arco'),
      AFCISerialArc20AFault: warning('Arc-Fault Trip', 'Déclenché par défaut d’arc', 'Disparo por falla de arco'),
      AFCISerialArc30AFault: warning('Arc-Fault Trip', 'Déclenché par défaut d’arc', 'Disparo por falla de arco'),
      COMMUNICATING: info('Communicating', 'En communication', 'En comunicación'),
      CommunicationFailure: warning('Communication Failure', 'Échec de communication', 'Falla de comunicación'),
      GFCIFault: warning('Ground-Fault Trip', 'Déclenché par défaut à la terre', 'Disparo por falla a tierra'),
      ManualOFF: info('OFF', 'COUPÉ', 'APAGADO'),
      ManualON: info('ON', 'EN MARCHE', 'ENCENDIDO'),
      NotCommunicating: info('Not Communicating', 'Sans communication', 'Sin comunicación'),
      OverCurrentTripPhase1: warning(
        'Over-current Trip Phase 1',
        'Déclenché par surintensité, phase 1',
        'Disparo por sobrecorriente, fase 1',
      ),
      OverCurrentTripPhase2: warning(
        'Over-current Trip Phase 2',
        'Déclenché par surintensité, phase 2',
        'Disparo por sobrecorriente, fase 2',
      ),
      OverloadTrip: warning('Overload Trip', 'Déclenché par surcharge', 'Disparo por sobrecarga'),
      ShortCircuitTrip: warning('Short-Circuit Trip', 'Déclenché par court-circuit', 'Disparo por cortocircuito'),
      SoftwareTrip: warning('Remote Trip', 'Déclenché à distance', 'Disparo remoto'),
      UpstreamFault: error('Upstream-Fault', 'Défaut en amont', 'Falla aguas arriba'),
    },
  },
  breakerOperationalState: {
    default: 'UNDEFINED',
    entries: {
      UNDEFINED: error('UNDEFINED'),
      AFCIGFCISelfTestFailure: error('AF-GF Self-Test Failure'),
      AFCISelfTestFailure: error('AFCI Self-Test Failure'),
      EndOfLife: error('EndOfLife'),
      GFCIErrorManualPhase1Failed: error('GFCI Error Manual Phase 1 Failed'),
      GFCIErrorManualPhase2Failed: error('GFCI Error Manual Phase 2 Failed'),
      GFCIErrorPhase1Failed: error('GFCI Error Phase 1 Failed'),
      GFCIErrorPhase2Failed: error('GFCI Error Phase 2 Failed'),
      GFCIErrorSTFailed: error('GFCI Error ST Failed'),
      GFCISCRBFailed: error('GFCI SCR B Failed'),
      GFCISelfTestFailureWithLVST: error('GFCI Self-Test Failure With LVST'),
      Normal: info('Normal'),
    },
  },
  breakerStandardType: {
    default: 'basic1Pole',
    entries: {
      basic1Pole: plain('Basic 1-pole'),
      basic2Pole: plain('Basic 2-pole'),
      AFCI: plain('AFCI'),
      AFCIGFCI: plain('AFCI/GFCI'),
      GFCI1Pole: plain('GFCI 1-pole'),
      GFCI2Pole: plain('GFCI 2-pole'),
      GFPE1Pole: plain('GFPE 1-pole'),
      GFPE2Pole: plain('GFPE 2-pole'),
    },
  },
  breakerPanelStatus: {
    default: 'NOT_READY',
    entries: {
      NOT_READY: error('Disconnected', 'Déconnecté', 'Desconectado'),
      READY: info('Connected', 'Connecté', 'Conectado'),
      SYNCHRONIZING: info('Synchronizing...', 'Synchronisation...', 'Sincronizando...'),
    },
  },
  discoverBreakersMode: { default: 'start', entries: { start: plain('start'), stop: plain('stop') } },
  updateAvailability: {
    default: 'UP_TO_DATE',
    entries: {
      UNDEFINED: error('UNDEFINED'),
      AUTO_UPDATE_AVAILABLE: info('AUTO UPDATE AVAILABLE'),
      CHECKING: info('CHECKING'),
      DOWNLOADING: info('DOWNLOADING'),
      ERROR: error('ERROR'),
      STARTED: info('STARTED'),
      UP_TO_DATE: info('UP TO DATE'),
      UPDATE_AVAILABLE: info('UPDATE AVAILABLE'),
    },
  },
  wifiMode: {
    default: 'AccessPoint',
    entries: { AccessPoint: plain('AccessPoint'), Client: plain('Client'), Disabled: plain('Disabled') },
  },
  wifiState: {
    default: 'AccessPoint',
    entries: {
      AccessPoint: plain('AccessPoint'),
      AccessPointAccess: plain('AccessPoint Access'),
      AccessPointNoAccess: plain('AccessPoint NoAccess'),
      ClientConnectedAccess: plain('Client Connected Access'),
      ClientConnectedNoAccess: plain('Client Connected NoAccess'),
      ClientDisconnected: plain('Client Disconnected'),
      ClientDisconnectedAccess: plain('Client Disconnected Access'),
      ClientDisconnectedNoAccess: plain('Client Disconnected NoAccess'),
      Disabled: plain('Disabled'),
      DisabledAccess: plain('Disabled Access'),
      DisabledNoAccess: plain('Disabled NoAccess'),
      Error: plain('Error'),
    },
  },
  /** Of the hub's network module (NCM) and its Bluetooth Support Module (BSM), spelt as the hub spells them. */
  ncmErrorCodes: {
    entries: {
      BSM_DISCOVERY_IN_PROGRESS: plain('Discovery in progress...'),
      BSM_INVALID_RESPONSE: { texts: { en: 'Invalid response from BSM', es: 'Respuesta inválida de BSM' } },
      BSM_NO_BREAKER_LIST: plain('BSM did not return BREAKER_LIST'),
      BSM_NOT_CONNETED: plain('Not connected to Bluetooth Support Module (BSM)'),
      BSM_START_NOT_ACKED: plain('BSM did not ACK ncmStart process'),
      BSM_STOP_NOT_ACKED: plain('BSM did not ACK stop process'),
      BSM_TIMEOUT: plain('Timeout from BSM'),
      INVALID_PROPERTIES: plain('Invalid or Missing Object Properties'),
      INVALID_ID: plain('Invalid or Missing id'),
      INVALID_TIMEOUT: plain('Invalid or Missing timeout value'),
      INVALID_SSID: plain('Invalid or Missing SSID'),
      INVALID_PASSPHRASE: plain('Invalid or Missing Passphrase'),
      NOT_IMPLEMENTED: plain('Function/Feature Not Implemented.'),
      SYSTEM_ERROR: plain('Error executing system command.'),
    },
  },
} satisfies Record<string, DefinitionTable>;

type TableName = keyof typeof LoadCenterDefinitions;

function lookUp(table: TableName, value: string): Definition | undefined {
  // The annotation widens the entries to a record with string keys; without it a value of type
  // string could not be used as an index.
  const { entries }: DefinitionTable = LoadCenterDefinitions[table];
  // Only own keys count. A plain index would also find what objects inherit, such as "constructor"
  // or "toString", and pass it off as a definition.
  return Object.hasOwn(entries, value) ? entries[value] : undefined;
}

/** English stands in for a missing language; a value that the table lacks comes back as it is. */
const textIn =
  (table: TableName) =>
  (value: string, language = pageLanguage().slice(0, 2)): string => {
    // The page's language is cut to two letters by the default parameter, so "es-MX" becomes "es".
    // A language passed in is used uncut: "es-MX" finds no text here and gets the English one. The
    // default is worked out on each call, so a change of the page's language counts from the next
    // call on.
    const texts = lookUp(table, value)?.texts;
    return texts?.[language] ?? texts?.en ?? value;
  };
/**
 * The result is not sure to be a NotificationLevel: "ManualON" in breakerCurrentState gives INFO,
 * but a value the table lacks returns unchanged, so a caller needs a case for other strings.
 */
const levelIn = (table: TableName) => (value: string) => lookUp(table, value)?.level ?? value;

/**
 * Each of these takes a value and, if wanted, a language: `breakerCurrentStateText('ManualOFF',
 * 'fr')` gives "COUPÉ".
 */
export const breakerCurrentStateText = textIn('breakerCurrentState');
export const breakerOperationalStateText = textIn('breakerOperationalState');
export const breakerStandardTypeText = textIn('breakerStandardType');
export const breakerPanelStatusText = textIn('breakerPanelStatus');
export const discoverBreakersModeText = textIn('discoverBreakersMode');
export const updateAvailabilityText = textIn('updateAvailability');
export const wifiModeText = textIn('wifiMode');
export const wifiStateText = textIn('wifiState');
export const ncmErrorCodesText = textIn('ncmErrorCodes');

/**
 * Level functions exist just for the four tables whose entries all carry a level; for the others
 * they would merely echo the value.
 */
export const breakerCurrentStateLevel = levelIn('breakerCurrentState');
export const breakerOperationalStateLevel = levelIn('breakerOperationalState');
export const breakerPanelStatusLevel = levelIn('breakerPanelStatus');
export const updateAvailabilityLevel = levelIn('updateAvailability');

/**
 * A known code gives an object, an unknown one the bare string, so callers have to tell the two
 * apart before they read `message`.
 */
export function ncmErrorCodesValue(code: string, language?: string): { code: string; message: string } | string {
  // The entry is looked up first because the text function alone would return an unknown code as
  // if it were its message. An undefined `language` passes through and triggers the default there,
  // the page's language.
  return lookUp('ncmErrorCodes', code) ? { code, message: ncmErrorCodesText(code, language) } : code;
}
