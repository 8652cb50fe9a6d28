/**
 * Every model of the cloud: its relations, its patch verb and its remote methods. The app's services and the
 * local cloud are both made from this table, so a new model is one entry here. Plain data without imports, so
 * that Node reads it too.
 *
 * The order of the entries is the order of the model registry. In an entry:
 * - `path`: the path segment, only where it isn't the model's plural.
 * - `patch`: the verb of `patchAttributes` and `patchOrCreate`; without it the model has neither.
 * - `patchOrCreate: false`: the model has `patchAttributes` alone.
 * - `belongsTo`, `hasOne`, `hasMany`, `hasManyThrough`: relation names, which are path segments as well.
 * - `operations`: remote methods, each as "VERB /path argument argument …". The path follows the model's own. The
 *   arguments stand in the order in which callers pass them:
 *     `:id`       fills ":id" of the path; where the path has none, it goes into the query behind all others
 *     `name`      query value, left out when it isn't given
 *     `name={}`   query value, sent as "{}" when it isn't given; `:id={}` likewise
 *     `@name`     the request body
 *     `_`         accepted and not sent
 */
export interface ModelEntry {
  readonly path?: string;
  readonly patch?: 'PUT' | 'PATCH';
  readonly patchOrCreate?: false;
  readonly belongsTo?: readonly string[];
  readonly hasOne?: readonly string[];
  readonly hasMany?: readonly string[];
  readonly hasManyThrough?: readonly string[];
  readonly operations?: Readonly<Record<string, string>>;
}

// prettier-ignore
export const modelTable = {
  Person: {
    path: 'Person', patch: 'PUT',
    hasMany: [
      'accessTokens', 'roleMappings', 'permissions', 'preferences', 'invitations', 'notificationSubscriptions',
      'notificationTriggers', 'residentialPermissions', 'nexaraPermissions', 'userFeedbacks',
      'commercialPermissions', 'tokenHistory', 'qpxPermissions', 'hcsRoleMappings',
      'residentialOrganizationPermissions', 'officeEntryLogs', 'appLogs',
    ],
    hasManyThrough: ['organizations', 'managementTiers', 'residentialAccounts', 'nexaraOrganizations'],
  },
  Location: {
    patch: 'PUT',
    belongsTo: ['organization', 'managementTier'],
    hasMany: ['installations', 'holidays', 'feedItems'],
  },
  Organization: {
    patch: 'PUT',
    belongsTo: ['subscriptionPlan'],
    hasMany: ['locations', 'permissions', 'invitations', 'schedules', 'holidays', 'managementTiers'],
    hasManyThrough: ['people'],
  },
  Permission: { patch: 'PUT', belongsTo: ['person', 'organization', 'invitation', 'managementTier'] },
  Installation: {
    patch: 'PUT',
    belongsTo: ['location'],
    hasMany: [
      'controllers', 'thermostats', 'areas', 'loads', 'shades', 'sensors', 'schedules', 'feedItems', 'activities',
      'activityTriggers', 'actionBlocks', 'actions', 'touchscreens', 'thermostatSnapshots', 'loadSnapshots',
      'sensorSnapshots', 'areaSnapshots',
    ],
  },
  App: { patch: 'PUT', hasMany: ['organizations', 'preferences', 'updates', 'subscriptionPlans'] },
  Preference: { patch: 'PUT', belongsTo: ['person', 'app'] },
  Geocoder: { path: 'Geocoder' },
  Controller: { patch: 'PUT', belongsTo: ['installation'], hasOne: ['accessTokens'], hasMany: ['thermostats'] },
  Invitation: {
    patch: 'PUT', patchOrCreate: false,
    belongsTo: ['organization', 'person', 'location', 'managementTier', 'residence', 'commercialProject'],
    hasMany: ['permissions'],
  },
  Thermostat: {
    patch: 'PUT',
    belongsTo: ['installation', 'area', 'deviceDefinition'],
    hasMany: ['feedItems', 'activityTriggers', 'thermostatSnapshots'],
  },
  Area: {
    patch: 'PUT',
    belongsTo: ['installation'],
    hasMany: [
      'thermostats', 'loads', 'shades', 'sensors', 'activityTriggers', 'thermostatSnapshots', 'loadSnapshots',
      'areaSnapshots',
    ],
  },
  Load: {
    patch: 'PUT',
    belongsTo: ['installation', 'area', 'deviceDefinition'],
    hasMany: ['feedItems', 'activityTriggers', 'loadSnapshots'],
  },
  Shade: {
    patch: 'PUT',
    belongsTo: ['area', 'installation', 'deviceDefinition'],
    hasMany: ['feedItems', 'activityTriggers'],
  },
  Sensor: {
    patch: 'PUT',
    belongsTo: ['area', 'installation', 'deviceDefinition'],
    hasMany: ['feedItems', 'activityTriggers', 'sensorSnapshots'],
  },
  Whitelist: {
    path: 'Whitelist', patch: 'PUT',
    belongsTo: ['app'],
    hasMany: [
      'loadDefinitions', 'sensorDefinitions', 'thermostatDefinitions', 'shadeDefinitions',
      'touchscreenDefinitions',
    ],
  },
  LoadDefinition: { patch: 'PUT', belongsTo: ['whitelist'], hasMany: ['firmwareList'] },
  SensorDefinition: { patch: 'PUT', belongsTo: ['whitelist'], hasMany: ['firmwareList'] },
  ThermostatDefinition: { patch: 'PUT', belongsTo: ['whitelist'], hasMany: ['firmwareList'] },
  Update: { patch: 'PUT', belongsTo: ['app'] },
  ShadeDefinition: { patch: 'PUT', belongsTo: ['whitelist'] },
  ManagementTier: {
    patch: 'PUT',
    belongsTo: ['organization', 'managementTier'],
    hasMany: ['managementTiers', 'locations', 'permissions', 'feedItems'],
    hasManyThrough: ['people'],
  },
  FeedItem: {
    patch: 'PUT', patchOrCreate: false,
    belongsTo: ['controller', 'installation', 'load', 'organization', 'person', 'sensor', 'shade', 'thermostat'],
  },
  HolidayDefinition: { patch: 'PUT' },
  Activity: { patch: 'PUT', belongsTo: ['installation'], hasMany: ['activityTriggers', 'actionBlocks'] },
  ActivityTrigger: {
    patch: 'PUT',
    belongsTo: ['area', 'load', 'sensor', 'shade', 'thermostat', 'schedule'],
    hasMany: ['activities'],
  },
  ActionBlock: { patch: 'PUT', belongsTo: ['activity', 'installation'], hasMany: ['actions'] },
  Action: { patch: 'PUT', belongsTo: ['actionBlock'] },
  Touchscreen: { patch: 'PUT', belongsTo: ['area', 'installation', 'deviceDefinition'] },
  TouchscreenDefinition: { patch: 'PUT', belongsTo: ['whitelist'] },
  ThermostatSnapshot: { patch: 'PUT', belongsTo: ['installation', 'area', 'deviceDefinition'] },
  LoadSnapshot: { patch: 'PUT', belongsTo: ['installation', 'area', 'load'] },
  SensorSnapshot: { patch: 'PUT', belongsTo: ['area', 'installation', 'sensor'] },
  AreaSnapshot: { patch: 'PUT', belongsTo: ['area', 'installation'] },
  ResidentialAccount: { patch: 'PUT', hasMany: ['residences', 'residentialPartners'] },
  Residence: {
    patch: 'PUT',
    belongsTo: ['residentialAccount', 'residentialOrganization'],
    hasOne: ['nestIntegrations', 'augustIntegrations', 'schlageIntegrations'],
    hasMany: [
      'invitations', 'notificationTriggers', 'residentialRooms', 'residentialAreas', 'residentialBreakerPanels',
      'iotSwitches', 'vexaNotifiers', 'residentialActivities', 'onHomeActivities', 'onAwayActivities',
      'residentialSchedules', 'residentialFeedItems', 'iotMmas', 'iotBridges',
    ],
    operations: {
      registerDevice: 'POST /:id/registerDevice :id deviceId={} regKey={}',
    },
  },
  ResidentialRoom: {
    patch: 'PUT',
    belongsTo: ['residence'],
    hasMany: ['iotSwitches', 'residentialScenes'],
    hasManyThrough: ['residentialAreas'],
  },
  ResidentialArea: { patch: 'PUT', belongsTo: ['residence'] },
  ResidentialPermission: { patch: 'PUT', belongsTo: ['person', 'residentialAccount', 'residence', 'invitation'] },
  ResidentialBreakerPanel: {
    patch: 'PUT',
    belongsTo: ['residence'],
    hasOne: ['accessTokens'],
    hasMany: [
      'residentialBreakerPanelReplacements', 'residentialBreakers', 'residentialBreakerSnapshots',
      'residentialBreakerEnergy', 'residentialBreakerTrips',
    ],
  },
  ResidentialBreakerPanelReplacement: { patch: 'PUT', belongsTo: ['residentialBreakerPanel'] },
  ResidentialBreaker: {
    patch: 'PUT',
    belongsTo: ['hsbmaDevice1', 'hsbmaDevice2', 'residentialBreakerPanel', 'residentialBreakerFirmware'],
    hasMany: ['residentialBreakerSnapshots', 'residentialBreakerTrips'],
  },
  IotSwitch: {
    patch: 'PUT',
    belongsTo: ['residence', 'residentialRoom', 'iotBridge'],
    hasMany: ['nestActions', 'iotButtons', 'vsWiFiLogs'],
  },
  IotNexaraSwitch: {
    patch: 'PUT',
    belongsTo: ['nexaraOrganization', 'nexaraArea'],
    hasMany: ['nexaraLogs', 'nexaraSwitchSnapshots'],
  },
  NexaraOrganization: {
    patch: 'PUT',
    hasMany: ['iotNexaraSwitches', 'nexaraPermissions', 'nexaraBuildings', 'nexaraAreas'],
    hasManyThrough: ['people'],
  },
  NexaraPermission: { patch: 'PUT', belongsTo: ['person', 'nexaraOrganization', 'nexaraInvitation'] },
  VexaNotifier: { patch: 'PUT', belongsTo: ['residence'], hasMany: ['vexaNotifierEmails'] },
  VexaNotifierEmail: { patch: 'PUT', belongsTo: ['vexaNotifier'] },
  AlexaToken: { patch: 'PUT' },
  OauthToken: { patch: 'PUT', belongsTo: ['apiPartner'] },
  ResidentialScene: { patch: 'PUT', belongsTo: ['residentialRoom'], hasMany: ['residentialActions'] },
  ResidentialActivity: {
    patch: 'PUT',
    belongsTo: ['residence', 'onHome', 'onAway', 'nestActivity'],
    hasMany: ['residentialActions'],
  },
  ResidentialAction: { patch: 'PUT', belongsTo: ['residentialActivity', 'residentialScene', 'residentialSchedule'] },
  ResidentialSchedule: { patch: 'PUT', belongsTo: ['residence'], hasMany: ['residentialActions'] },
  ApiPartner: { patch: 'PUT', belongsTo: ['residentialOrganization'], hasMany: ['oauthTokens'] },
  ResidentialPartner: { patch: 'PUT', belongsTo: ['residentialAccount', 'person'] },
  Ifttt: { path: 'ifttt' },
  UserFeedback: { patch: 'PUT', belongsTo: ['person'] },
  ResidentialFeedItem: {
    patch: 'PUT', patchOrCreate: false,
    belongsTo: [
      'residence', 'iotSwitch', 'residentialRoom', 'residentialScene', 'residentialActivity',
      'residentialBreakerPanel', 'residentialBreaker',
    ],
  },
  ResidentialBreakerSnapshot: { patch: 'PUT', belongsTo: ['residentialBreaker', 'residentialBreakerPanel'] },
  ResidentialBreakerEnergy: {
    path: 'ResidentialBreakerEnergy', patch: 'PUT',
    belongsTo: ['residentialBreaker', 'residentialBreakerPanel'],
  },
  ResidentialBreakerTrip: { patch: 'PUT', belongsTo: ['residentialBreaker', 'residentialBreakerPanel'] },
  NestIntegration: { patch: 'PATCH', belongsTo: ['residence'], hasMany: ['nestActivities'] },
  NestActivity: {
    patch: 'PATCH',
    belongsTo: ['nestIntegration'],
    hasOne: ['residentialActivity'],
    hasMany: ['nestActions'],
  },
  CommercialProject: { patch: 'PATCH', hasMany: ['beamDevices', 'beamTemplates'] },
  BeamDevice: { patch: 'PATCH', belongsTo: ['commercialProject'] },
  BeamTemplate: { patch: 'PATCH', belongsTo: ['commercialProject'] },
  CommercialPermission: { patch: 'PATCH', belongsTo: ['person', 'commercialProject', 'invitation'] },
  NestAction: { patch: 'PATCH', belongsTo: ['nestActivity', 'iotSwitch'] },
  AlexaEventToken: { patch: 'PATCH' },
  AugustIntegration: { patch: 'PATCH', belongsTo: ['residence'], hasMany: ['augustActions', 'augustLocks'] },
  AugustAction: {
    patch: 'PATCH',
    belongsTo: ['iotSwitch', 'residentialActivity', 'residentialScene', 'residentialRoom', 'augustIntegration'],
  },
  AugustLock: { patch: 'PATCH', belongsTo: ['augustIntegration'] },
  QpxProject: { patch: 'PATCH', hasMany: ['qpxPermissions', 'qpxRoleMappings', 'qpxAreas', 'qpxControllers'] },
  QpxPermission: {
    patch: 'PATCH',
    belongsTo: ['qpxProject', 'person', 'qpxArea', 'qpxInvitation'],
    hasMany: ['qpxRoleMappings'],
  },
  QpxRoleMapping: { patch: 'PATCH', belongsTo: ['qpxProject', 'qpxPermission'] },
  QpxArea: { patch: 'PATCH', belongsTo: ['qpxProject', 'qpxArea'], hasOne: ['qpxControllers'], hasMany: ['qpxAreas'] },
  QpxController: { patch: 'PATCH', belongsTo: ['qpxArea', 'qpxProject'] },
  QpxInvitation: {
    patch: 'PUT', patchOrCreate: false,
    belongsTo: ['qpxProject', 'person'],
    hasMany: ['qpxPermissions'],
  },
  PartnerRequest: { patch: 'PUT' },
  NexaraBuilding: { patch: 'PATCH', belongsTo: ['nexaraOrganization'], hasMany: ['nexaraAreas'] },
  NexaraArea: { patch: 'PATCH', belongsTo: ['nexaraBuilding'], hasMany: ['iotNexaraSwitches'] },
  NexaraInvitation: { patch: 'PATCH', belongsTo: ['nexaraOrganization', 'person'], hasMany: ['nexaraPermissions'] },
  Firmware: { path: 'Firmware', patch: 'PATCH', belongsTo: ['hcsRole', 'hcsApp'] },
  HcsRole: { patch: 'PATCH', belongsTo: ['hcsApp'], hasMany: ['firmware', 'hcsRoleMappings'] },
  HcsApp: { patch: 'PUT', hasMany: ['firmware', 'hcsRoles'] },
  HcsRoleMapping: { patch: 'PATCH', belongsTo: ['hcsRole', 'person'] },
  IotButton: { patch: 'PATCH', belongsTo: ['iotSwitch'] },
  ResidentialOrganization: {
    patch: 'PATCH',
    hasMany: ['residences', 'installerApplications', 'proRewardsTransactions'],
  },
  ResidentialOrganizationPermission: { patch: 'PATCH', belongsTo: ['person', 'residentialOrganization', 'invitation'] },
  ResidentialBreakerFirmware: { path: 'ResidentialBreakerFirmware', patch: 'PATCH', hasMany: ['residentialBreakers'] },
  ApiGateway: { path: 'ApiGateway' },
  KKBLETripData: { path: 'KKBLETripData', patch: 'PATCH', belongsTo: ['kkbleDevice'] },
  VsWiFiLog: { patch: 'PATCH', patchOrCreate: false, belongsTo: ['iotSwitch', 'iotBridge'] },
  KKBLEDevice: { patch: 'PATCH', hasMany: ['kkbleTripData'] },
  InstallerApplication: { patch: 'PATCH', belongsTo: ['residentialOrganization'] },
  OfficeEntryLog: { patch: 'PATCH', belongsTo: ['person'] },
  AppLog: { patch: 'PATCH', belongsTo: ['person'] },
  NexaraLog: { patch: 'PATCH', belongsTo: ['iotNexaraSwitch'] },
  NexaraSwitchSnapshot: { patch: 'PATCH', belongsTo: ['iotNexaraSwitch'] },
  IotMma: { patch: 'PUT', belongsTo: ['residence'] },
  IotBridge: { patch: 'PUT', belongsTo: ['residence'], hasMany: ['iotSwitches', 'vsWiFiLogs'] },
  SchlageIntegration: { patch: 'PATCH', belongsTo: ['residence'], hasMany: ['schlageActions', 'schlageLocks'] },
  SchlageAction: {
    patch: 'PATCH',
    belongsTo: ['iotSwitch', 'residentialActivity', 'residentialScene', 'residentialRoom', 'schlageIntegration'],
  },
  SchlageLock: { patch: 'PATCH', belongsTo: ['schlageIntegration'] },
  MscDevice: { patch: 'PUT', hasOne: ['mscFixture'] },
  MscFixture: { patch: 'PUT' },
} as const satisfies Record<string, ModelEntry>;

export type ModelName = keyof typeof modelTable;
export type RelationKind = 'belongsTo' | 'hasOne' | 'hasMany' | 'hasManyThrough';

export interface RelationDefinition {
  name: string;
  relationType: RelationKind;
  /** The model behind the relation. Kinds that have no entry of their own (access tokens, …) go by their singular. */
  model: string;
  type: string;
  /** Property of this model, and the property of the other one that holds the same value. */
  keyFrom: string;
  keyTo: string;
}

export interface ModelDefinition {
  name: ModelName;
  plural: string;
  path: string;
  idName: 'id';
  properties: Record<string, { name: string; type: string }>;
  relations: Record<string, RelationDefinition>;
}

const relationKinds: readonly RelationKind[] = ['belongsTo', 'hasOne', 'hasMany', 'hasManyThrough'];

/** Relations whose name isn't that of the model behind them, with the key where it isn't named after the owner. */
const unusualRelations: Readonly<Record<string, { model: string; keyTo?: string }>> = {
  onHomeActivities: { model: 'ResidentialActivity', keyTo: 'onHomeId' },
  onAwayActivities: { model: 'ResidentialActivity', keyTo: 'onAwayId' },
  onHome: { model: 'Residence' },
  onAway: { model: 'Residence' },
  people: { model: 'Person' },
};

const mscDeviceProperties = {
  id: 'number',
  created: 'Date',
  lastUpdated: 'Date',
  serial: 'string',
  mscFixtureId: 'number',
  installed: 'boolean',
};

const pluralOf = (name: string) =>
  name.endsWith('y') ? `${name.slice(0, -1)}ies` : name.endsWith('ch') ? `${name}es` : `${name}s`;
const singularOf = (name: string) => name.replace(/ies$/, 'y').replace(/s$/, '');
const capitalize = (name: string) => name.charAt(0).toUpperCase() + name.slice(1);

/** "IotSwitch" gives "iotSwitchId", "KKBLEDevice" gives "kkbleDeviceId". */
const keyNamedAfter = (model: string) => `${model.replace(/^([A-Z]+(?=[A-Z][a-z])|[A-Z])/, (start) => start.toLowerCase())}Id`;

export const modelNames = Object.keys(modelTable) as ModelName[];
const entryOf = (name: ModelName): ModelEntry => modelTable[name];
export const pathOf = (name: ModelName) => entryOf(name).path ?? pluralOf(name);

const modelsByRelationName = new Map(
  modelNames.flatMap((name) => [name, pluralOf(name), pathOf(name)].map((word) => [word.toLowerCase(), name] as const)),
);

function relationDefinition(owner: ModelName, relationType: RelationKind, name: string): RelationDefinition {
  const unusual = unusualRelations[name];
  const model = unusual?.model ?? modelsByRelationName.get(name.toLowerCase()) ?? capitalize(singularOf(name));
  const [keyFrom, keyTo] =
    relationType === 'belongsTo' ? [`${name}Id`, 'id'] : ['id', unusual?.keyTo ?? keyNamedAfter(owner)];
  return { name, relationType, model, type: model, keyFrom, keyTo };
}

export function modelDefinition(name: ModelName): ModelDefinition {
  const entry = entryOf(name);
  const properties = name === 'MscDevice' ? mscDeviceProperties : { id: 'number' };
  return {
    name,
    plural: pluralOf(name),
    path: pathOf(name),
    idName: 'id',
    properties: Object.fromEntries(Object.entries(properties).map(([key, type]) => [key, { name: key, type }])),
    relations: Object.fromEntries(
      relationKinds.flatMap((kind) => (entry[kind] ?? []).map((relation) => [relation, relationDefinition(name, kind, relation)])),
    ),
  };
}

export interface OperationArgument {
  name: string;
  place: 'route' | 'query' | 'body' | 'nowhere';
  /** An argument that isn't given goes out as an empty record. */
  emptyRecordDefault: boolean;
}

export interface Operation {
  verb: 'GET' | 'POST';
  path: string;
  arguments: OperationArgument[];
}

export function parseOperation(text: string): Operation {
  const [verb, path, ...words] = text.split(' ');
  const places = { ':': 'route', '@': 'body', _: 'nowhere' } as const;
  return {
    verb: verb as Operation['verb'],
    path,
    arguments: words.map((word) => ({
      name: word.replace(/^[:@]|=\{\}$/g, ''),
      place: places[word.charAt(0) as keyof typeof places] ?? 'query',
      emptyRecordDefault: word.endsWith('={}'),
    })),
  };
}
