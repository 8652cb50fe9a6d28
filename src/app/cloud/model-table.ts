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
  /**
   * `pathOf` takes this first and falls back to the derived plural: Location, which has no `path`,
   * lives under "Locations", while Person stays "Person". The value also goes into
   * `modelsByRelationName`, in lower case, as one more word by which a relation finds its model.
   */
  readonly path?: string;
  readonly patch?: 'PUT' | 'PATCH';
  /**
   * Only `false` can be written, since leaving the field out already means that the method exists
   * wherever `patch` is set. The services' run-time check and their `Patch` type both look for
   * `false`, so one word in the entry steers both: FeedItem can patch by id but has no
   * `patchOrCreate`.
   */
  readonly patchOrCreate?: false;
  /**
   * This model holds the key, and the key is named after the relation: "person" in Permission
   * gives `personId`, which matches `id` of the other model. In the services each name adds a
   * single getter, here `getPerson`. A model may name itself, as ManagementTier does with
   * "managementTier".
   */
  readonly belongsTo?: readonly string[];
  /**
   * The other model holds the key. The name is used as it stands, plural or not:
   * "nestIntegrations" of Residence gives `getNestIntegrations` and `createNestIntegrations`. The
   * getter is typed to bring one record or a list, so callers have to cope with both.
   */
  readonly hasOne?: readonly string[];
  /**
   * Each name gives eight service methods and a path segment: "areas" of Installation leads to
   * `getAreas`, `findByIdAreas`, `countAreas` and five more under "/:id/areas". The compiler
   * accepts any string here, so a misspelt name shows up only as a wrong method name and a wrong
   * path.
   */
  readonly hasMany?: readonly string[];
  /**
   * Adds to the methods of `hasMany` three that work on the link itself, under "/rel/:fk":
   * "people" of Organization gives `linkPeople`, `unlinkPeople` and `existsPeople`. A relation
   * belongs under one kind only, because the services and `modelDefinition` both go by name and
   * the later kind would replace the earlier one.
   */
  readonly hasManyThrough?: readonly string[];
  /**
   * The key becomes the method's name on the service. Patch and relation methods are written over
   * these, so a key must not equal a generated name such as `getAreas` in a model that has that
   * relation. Exactly one space may stand between two words: a doubled one would give an extra
   * argument with an empty name and shift all that follow.
   */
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
    operations: {
      verify: 'POST /:id/verify :id',
      confirm: 'GET /confirm uid token redirect={}',
      resetPassword: 'POST /reset @options',
      verifyEmail: 'POST /:id/verifyEmail :id',
      deleteAccountInfo: 'POST /:id/deleteAccountInfo :id deleteResidentialAccount deleteCommercialAccount',
      notify: 'POST /:id/notify :id @notification appId',
      buildResetLink: 'POST /buildResetLink email',
      applyPassword: 'POST /applyPassword password confirmation tokenId',
      requestCode: 'POST /requestCode email password',
      loginWithCode: 'POST /loginWithCode email code',
      listRoles: 'GET /listRoles',
      testerAcceptance: 'GET /:id/testerAcceptance :id app_id role_id email accepted={} access_token _',
      registerDeviceForPush: 'POST /registerDeviceForPush appId deviceId deviceType deviceToken',
    },
  },
  Location: {
    patch: 'PUT',
    belongsTo: ['organization', 'managementTier'],
    hasMany: ['installations', 'holidays', 'feedItems'],
    operations: {
      installersNear: 'GET /:id/installersNear :id limit={} radius={} format={}',
    },
  },
  Organization: {
    patch: 'PUT',
    belongsTo: ['subscriptionPlan'],
    hasMany: ['locations', 'permissions', 'invitations', 'schedules', 'holidays', 'managementTiers'],
    hasManyThrough: ['people'],
    operations: {
      addPerson: 'POST /:id/addPerson :id email access tiers',
      removePerson: 'POST /:id/removePerson :id email',
      generateSubscriptionReport: 'POST /generateSubscriptionReport',
      subscribeToPlan: 'POST /:id/subscribeToPlan :id planId email firstName lastName billingAddress dataDescriptor dataValue',
      cancelSubscription: 'POST /:id/cancelSubscription :id',
    },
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
    operations: {
      registerController: 'POST /:id/registerController :id controllerId={}',
      addSensorSnapshots: 'POST /:id/addSensorSnapshots :id data',
    },
  },
  App: { patch: 'PUT', hasMany: ['organizations', 'preferences', 'updates', 'subscriptionPlans'] },
  Preference: { patch: 'PUT', belongsTo: ['person', 'app'] },
  Geocoder: {
    path: 'Geocoder',
    operations: {
      geocode: 'GET /geocode street={} subpremise={} locality={} region={} postcode={} country={}',
      reverse: 'GET /reverse lat={} lng={}',
      normalize: 'GET /normalize street={} subpremise={} locality={} region={} postcode={} country={}',
    },
  },
  Controller: {
    patch: 'PUT',
    belongsTo: ['installation'],
    hasOne: ['accessTokens'],
    hasMany: ['thermostats'],
    operations: {
      postMessage: 'POST /:id/postMessage :id @payload',
      discover: 'GET /:id/discover :id',
    },
  },
  Invitation: {
    patch: 'PUT', patchOrCreate: false,
    belongsTo: ['organization', 'person', 'location', 'managementTier', 'residence', 'commercialProject'],
    hasMany: ['permissions'],
    operations: {
      confirm: 'POST /:id/confirm :id source',
      accept: 'POST /:id/accept :id',
    },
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
  Update: {
    patch: 'PUT',
    belongsTo: ['app'],
    operations: {
      getIotFirmware: 'GET /getIotFirmware serial',
      getSignedFirmware: 'GET /getSignedFirmware appId serial',
    },
  },
  ShadeDefinition: { patch: 'PUT', belongsTo: ['whitelist'] },
  ManagementTier: {
    patch: 'PUT',
    belongsTo: ['organization', 'managementTier'],
    hasMany: ['managementTiers', 'locations', 'permissions', 'feedItems'],
    hasManyThrough: ['people'],
    operations: {
      moveToTier: 'POST /:id/moveToTier :id targetId',
      storeLocations: 'POST /:id/storeLocations :id',
    },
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
      registerBridge: 'POST /:id/registerBridge :id deviceId={} regKey={}',
      registerHsmma: 'POST /:id/registerHsmma :id deviceId={} regKey={}',
      registerResidentialBreakerPanel: 'POST /:id/registerResidentialBreakerPanel :id residentialBreakerPanelId={}',
      addPerson: 'POST /:id/addPerson :id email',
      removePerson: 'POST /:id/removePerson :id email',
      listPermissions: 'GET /:id/listPermissions :id',
      transferToOwner: 'POST /:id/transferToOwner :id email name={}',
      getRewardPointsTotal: 'GET /:id/getRewardPointsTotal :id',
      generateBreakerPanelPdfWithParams: 'GET /generatePdf panelName companyName={} companyAddress={} email={} phoneNumber={} breakerNames reverse={} type={}',
      energyConsumptionForDay: 'GET /energyConsumptionForDay :id theDay',
      energyConsumptionForWeek: 'GET /energyConsumptionForWeek :id theWeek',
      energyConsumptionForMonth: 'GET /energyConsumptionForMonth :id theMonth localTimezone={} options={}',
      energyConsumptionForYear: 'GET /energyConsumptionForYear :id theYear options={}',
    },
  },
  ResidentialRoom: {
    patch: 'PUT',
    belongsTo: ['residence'],
    hasMany: ['iotSwitches', 'residentialScenes'],
    hasManyThrough: ['residentialAreas'],
    operations: {
      turnOn: 'POST /turnOn :id',
      turnOff: 'POST /turnOff :id',
    },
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
    operations: {
      discover: 'GET /:id/discover :id',
      generatePdfForBreaker: 'GET /:id/generatePdf :id reverse={} type={}',
      discoverBreakersStart: 'POST /:id/discoverBreakersStart :id @options',
      discoverBreakersStop: 'GET /:id/discoverBreakersStop :id',
      removePanel: 'POST /:id/removePanel :id',
      replaceQHB: 'POST /:id/replaceQHB :id oldId',
      energyConsumptionForDay: 'GET /energyConsumptionForDay :id theDay localTimezone',
      energyConsumptionForWeek: 'GET /energyConsumptionForWeek :id theWeek localTimezone',
      energyConsumptionForMonth: 'GET /energyConsumptionForMonth :id theMonth localTimezone options={}',
      energyConsumptionForYear: 'GET /energyConsumptionForYear :id theYear localTimezone options={}',
      getLogs: 'GET /:id/getLogs :id',
      downloadLog: 'GET /:id/downloadLog :id key',
    },
  },
  ResidentialBreakerPanelReplacement: { patch: 'PUT', belongsTo: ['residentialBreakerPanel'] },
  ResidentialBreaker: {
    patch: 'PUT',
    belongsTo: ['hsbmaDevice1', 'hsbmaDevice2', 'residentialBreakerPanel', 'residentialBreakerFirmware'],
    hasMany: ['residentialBreakerSnapshots', 'residentialBreakerTrips'],
    operations: {
      removeBreaker: 'POST /:id/removeBreaker :id',
      energyConsumptionForDay: 'GET /energyConsumptionForDay residentialBreakerPanelId :id={} theDay localTimezone position={}',
      energyConsumptionForWeek: 'GET /energyConsumptionForWeek residentialBreakerPanelId :id={} theWeek localTimezone position={}',
      energyConsumptionForMonth: 'GET /energyConsumptionForMonth residentialBreakerPanelId :id={} theMonth localTimezone position={} options={}',
      energyConsumptionForYear: 'GET /energyConsumptionForYear residentialBreakerPanelId :id={} theYear localTimezone position={} options={}',
    },
  },
  IotSwitch: {
    patch: 'PUT',
    belongsTo: ['residence', 'residentialRoom', 'iotBridge'],
    hasMany: ['nestActions', 'iotButtons', 'vsWiFiLogs'],
    operations: {
      removeIotSwitch: 'POST /:id/removeIotSwitch :id',
      discover: 'GET /:id/discover :id',
      identify: 'POST /:id/identify :id seconds',
    },
  },
  IotNexaraSwitch: {
    patch: 'PUT',
    belongsTo: ['nexaraOrganization', 'nexaraArea'],
    hasMany: ['nexaraLogs', 'nexaraSwitchSnapshots'],
    operations: {
      removeIotNexaraSwitch: 'POST /:id/removeIotNexaraSwitch :id',
      discover: 'GET /:id/discover :id',
      identify: 'POST /:id/identify :id seconds',
    },
  },
  NexaraOrganization: {
    patch: 'PUT',
    hasMany: ['iotNexaraSwitches', 'nexaraPermissions', 'nexaraBuildings', 'nexaraAreas'],
    hasManyThrough: ['people'],
    operations: {
      registerDevice: 'POST /:id/registerDevice :id deviceId={} regKey={}',
      removePerson: 'POST /:id/removePerson :id email',
      listPermissions: 'GET /:id/listPermissions :id',
      addPerson: 'POST /:id/addPerson :id email access',
    },
  },
  NexaraPermission: { patch: 'PUT', belongsTo: ['person', 'nexaraOrganization', 'nexaraInvitation'] },
  VexaNotifier: {
    patch: 'PUT',
    belongsTo: ['residence'],
    hasMany: ['vexaNotifierEmails'],
    operations: {
      getSessionId: 'GET /getSessionId notifierId',
      sendEmail: 'POST /sendEmail notifierId msg',
    },
  },
  VexaNotifierEmail: { patch: 'PUT', belongsTo: ['vexaNotifier'] },
  AlexaToken: {
    patch: 'PUT',
    operations: {
      discoverDevices: 'GET /discoverDevices accessToken data={}',
      controlDevice: 'POST /controlDevice accessToken modelName modelId data',
      pollDevice: 'GET /pollDevice accessToken modelId',
    },
  },
  OauthToken: {
    patch: 'PUT',
    belongsTo: ['apiPartner'],
    operations: {
      discoverDevices: 'GET /discoverDevices accessToken discoverableTypes={}',
      controlDevice: 'POST /controlDevice _ accessToken modelName modelId data',
      pollDevice: 'GET /pollDevice accessToken modelId',
      subscribeToNotifications: 'POST /subscribeToNotifications accessToken apiToken={} clientId clientSecret notificationUrl',
    },
  },
  ResidentialScene: {
    patch: 'PUT',
    belongsTo: ['residentialRoom'],
    hasMany: ['residentialActions'],
    operations: {
      execute: 'POST /execute :id',
    },
  },
  ResidentialActivity: {
    patch: 'PUT',
    belongsTo: ['residence', 'onHome', 'onAway', 'nestActivity'],
    hasMany: ['residentialActions'],
    operations: {
      execute: 'POST /execute :id',
      convertRoomAction: 'POST /convertRoomAction :id',
    },
  },
  ResidentialAction: {
    patch: 'PUT',
    belongsTo: ['residentialActivity', 'residentialScene', 'residentialSchedule'],
    operations: {
      execute: 'POST /execute :id',
    },
  },
  ResidentialSchedule: { patch: 'PUT', belongsTo: ['residence'], hasMany: ['residentialActions'] },
  ApiPartner: { patch: 'PUT', belongsTo: ['residentialOrganization'], hasMany: ['oauthTokens'] },
  ResidentialPartner: { patch: 'PUT', belongsTo: ['residentialAccount', 'person'] },
  Ifttt: {
    path: 'ifttt',
    operations: {
      getStatus: 'GET /v1/status _',
      setup: 'POST /v1/test/setup _',
      getUserInfo: 'GET /v1/user/info _',
      setResidenceStatus: 'POST /v1/actions/home_status _',
      toggleSwitch: 'POST /v1/actions/toggle_switch _',
      setBrightness: 'POST /v1/actions/set_brightness _',
      brightenSwitch: 'POST /v1/actions/brighten_switch _',
      dimSwitch: 'POST /v1/actions/dim_switch _',
      runScene: 'POST /v1/actions/run_scene _',
      runActivity: 'POST /v1/actions/run_activity _',
      toggleRoomOff: 'POST /v1/actions/toggle_room_off _',
      toggleRoomOn: 'POST /v1/actions/toggle_room_on _',
      blinkLight: 'POST /v1/actions/blink_light _',
      setFanSpeed: 'POST /v1/actions/fan_speed _',
      getResidenceHome: 'POST /v1/triggers/residence_home _',
      getResidenceAway: 'POST /v1/triggers/residence_away _',
      getRoomOn: 'POST /v1/triggers/room_on _',
      getRoomOff: 'POST /v1/triggers/room_off _',
      getSwitchOn: 'POST /v1/triggers/switch_on _',
      getSwitchOff: 'POST /v1/triggers/switch_off _',
      getSceneExecuted: 'POST /v1/triggers/scene_executed _',
      getActivityExecuted: 'POST /v1/triggers/activity_executed _',
      getButtonPressed: 'POST /v1/triggers/button_pressed _',
      getAllOptions: 'POST /v1/actions/all/fields/name/options _',
      getHomeOptions: 'POST /v1/actions/home_status/fields/name/options _',
      getSwitchOptions: 'POST /v1/triggers/switch_on/fields/name/options _',
      getActivityOptionsForTrigger: 'POST /v1/triggers/activity_executed/fields/name/options _',
      getSwitchOptionsForSwitchOffTrigger: 'POST /v1/triggers/switch_off/fields/name/options _',
      getQBC01SwitchOptions: 'POST /v1/triggers/button_pressed/fields/name/options _',
      getSwitchOptionsForToggleSwitch: 'POST /v1/actions/toggle_switch/fields/name/options _',
      getDimmerOptions: 'POST /v1/actions/set_brightness/fields/name/options _',
      getDimmerOptionsForDim: 'POST /v1/actions/dim_switch/fields/name/options _',
      getDimmerOptionsForBrighten: 'POST /v1/actions/brighten_switch/fields/name/options _',
      getActivityOptions: 'POST /v1/actions/run_activity/fields/name/options _',
      getRoomOptions: 'POST /v1/actions/toggle_room_on/fields/name/options _',
      getRoomOptionsForActionOff: 'POST /v1/actions/toggle_room_off/fields/name/options _',
      getRoomOptionsForTriggerOn: 'POST /v1/triggers/room_on/fields/name/options _',
      getRoomOptionsForTriggerOff: 'POST /v1/triggers/room_off/fields/name/options _',
      getResidenceOptionsForHome: 'POST /v1/triggers/residence_home/fields/name/options _',
      getResidenceOptionsForAway: 'POST /v1/triggers/residence_away/fields/name/options _',
      getSceneOptions: 'POST /v1/actions/run_scene/fields/name/options _',
      getSceneOptionsForTrigger: 'POST /v1/triggers/scene_executed/fields/name/options _',
      getSwitchOptionsForBlinkLight: 'POST /v1/actions/blink_light/fields/name/options _',
      getFanSpeedOptions: 'POST /v1/actions/fan_speed/fields/name/options _',
    },
  },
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
  NestIntegration: {
    patch: 'PATCH',
    belongsTo: ['residence'],
    hasMany: ['nestActivities'],
    operations: {
      getNestData: 'GET /getNestData url nest_access_token',
    },
  },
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
  AlexaEventToken: {
    patch: 'PATCH',
    operations: {
      createAlexaEventToken: 'POST /createAlexaEventToken authAccessToken accessToken refreshToken expiresIn gatewayUrl smartThings={}',
    },
  },
  AugustIntegration: {
    patch: 'PATCH',
    belongsTo: ['residence'],
    hasMany: ['augustActions', 'augustLocks'],
    operations: {
      redirect: 'GET /redirect _ _',
      operation: 'POST /operation _ LockID={} EventType={} Event={} User={}',
      getLocks: 'GET /getLocks :id',
    },
  },
  AugustAction: {
    patch: 'PATCH',
    belongsTo: ['iotSwitch', 'residentialActivity', 'residentialScene', 'residentialRoom', 'augustIntegration'],
  },
  AugustLock: { patch: 'PATCH', belongsTo: ['augustIntegration'] },
  QpxProject: {
    patch: 'PATCH',
    hasMany: ['qpxPermissions', 'qpxRoleMappings', 'qpxAreas', 'qpxControllers'],
    operations: {
      authToken: 'GET /:id/authToken :id',
      addPerson: 'POST /:id/addPerson :id email access',
      removePerson: 'POST /:id/removePerson :id email',
    },
  },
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
    operations: {
      confirm: 'POST /:id/confirm :id source',
      accept: 'POST /:id/accept :id',
    },
  },
  PartnerRequest: { patch: 'PUT' },
  NexaraBuilding: { patch: 'PATCH', belongsTo: ['nexaraOrganization'], hasMany: ['nexaraAreas'] },
  NexaraArea: { patch: 'PATCH', belongsTo: ['nexaraBuilding'], hasMany: ['iotNexaraSwitches'] },
  NexaraInvitation: { patch: 'PATCH', belongsTo: ['nexaraOrganization', 'person'], hasMany: ['nexaraPermissions'] },
  Firmware: { path: 'Firmware', patch: 'PATCH', belongsTo: ['hcsRole', 'hcsApp'] },
  HcsRole: { patch: 'PATCH', belongsTo: ['hcsApp'], hasMany: ['firmware', 'hcsRoleMappings'] },
  HcsApp: {
    patch: 'PUT',
    hasMany: ['firmware', 'hcsRoles'],
    operations: {
      _getFirmware: 'GET /getFirmware appId model={} serial={} modelType={} data={}',
      inviteTester: 'POST /inviteTester appId roleId email',
    },
  },
  HcsRoleMapping: { patch: 'PATCH', belongsTo: ['hcsRole', 'person'] },
  IotButton: { patch: 'PATCH', belongsTo: ['iotSwitch'] },
  ResidentialOrganization: {
    patch: 'PATCH',
    hasMany: ['residences', 'installerApplications', 'proRewardsTransactions'],
    operations: {
      addPerson: 'POST /:id/addPerson :id email access',
      removePerson: 'POST /:id/removePerson :id email',
      addInstaller: 'POST /:id/addInstaller :id residenceId email',
      removeInstaller: 'POST /:id/removeInstaller :id residenceId email',
      getAvailableRewardPointsTotal: 'GET /:id/getAvailableRewardPointsTotal :id',
      redeemPoints: 'POST /:id/redeemPoints :id points',
      listPermissions: 'GET /:id/listPermissions :id',
      requestMoreInfo: 'POST /:id/requestMoreInfo email',
    },
  },
  ResidentialOrganizationPermission: { patch: 'PATCH', belongsTo: ['person', 'residentialOrganization', 'invitation'] },
  ResidentialBreakerFirmware: {
    path: 'ResidentialBreakerFirmware', patch: 'PATCH',
    hasMany: ['residentialBreakers'],
    operations: {
      uploadFirmware: 'POST /uploadFirmware _',
    },
  },
  ApiGateway: {
    path: 'ApiGateway',
    operations: {
      listOrganizationResidences: 'GET /listOrganizationResidences',
      listResidenceDevices: 'GET /listResidenceDevices residenceId',
      pollResidenceLightingDevice: 'GET /pollResidenceLightingDevice residenceId deviceId',
      turnOnResidenceLightingDevice: 'POST /turnOnResidenceLightingDevice residenceId deviceId',
      turnOffResidenceLightingDevice: 'POST /turnOffResidenceLightingDevice residenceId deviceId',
      dimResidenceLightingDevice: 'POST /dimResidenceLightingDevice residenceId deviceId brightness',
      pollResidenceLoadCenter: 'GET /pollResidenceLoadCenter residenceId loadCenterId',
      loadCenterEnergyConsumptionForDay: 'GET /loadCenterEnergyConsumptionForDay residenceId loadCenterId theDay localTimezone',
      loadCenterEnergyConsumptionForWeek: 'GET /loadCenterEnergyConsumptionForWeek residenceId loadCenterId theWeek localTimezone',
      loadCenterEnergyConsumptionForMonth: 'GET /loadCenterEnergyConsumptionForMonth residenceId loadCenterId theMonth localTimezone',
      loadCenterEnergyConsumptionForYear: 'GET /loadCenterEnergyConsumptionForYear residenceId loadCenterId theYear localTimezone options={}',
      breakerEnergyConsumptionForDay: 'GET /breakerEnergyConsumptionForDay residenceId loadCenterId breakerId={} theDay localTimezone breakerPosition={}',
      breakerEnergyConsumptionForWeek: 'GET /breakerEnergyConsumptionForWeek residenceId loadCenterId breakerId={} theWeek localTimezone breakerPosition={}',
      breakerEnergyConsumptionForMonth: 'GET /breakerEnergyConsumptionForMonth residenceId loadCenterId breakerId={} theMonth localTimezone breakerPosition={}',
      breakerEnergyConsumptionForYear: 'GET /breakerEnergyConsumptionForYear residenceId loadCenterId breakerId={} theYear localTimezone breakerPosition={}',
      subscribeToPartnerEvents: 'POST /subscribeToPartnerEvents eventUrl authHeader={} authToken={}',
    },
  },
  KKBLETripData: { path: 'KKBLETripData', patch: 'PATCH', belongsTo: ['kkbleDevice'] },
  VsWiFiLog: {
    patch: 'PATCH', patchOrCreate: false,
    belongsTo: ['iotSwitch', 'iotBridge'],
    operations: {
      ingestLogs: 'POST /ingestLogs @data',
    },
  },
  KKBLEDevice: {
    patch: 'PATCH',
    hasMany: ['kkbleTripData'],
    operations: {
      uploadFirmware: 'POST /uploadFirmware :id filename version _',
      uploadTripData: 'POST /uploadTripData :id _',
    },
  },
  InstallerApplication: {
    patch: 'PATCH',
    belongsTo: ['residentialOrganization'],
    operations: {
      submitInstallerApplication: 'POST /submitInstallerApplication _',
      updateApplication: 'POST /:id/updateApplication :id changesObj',
      approve: 'POST /:id/approve :id',
      deny: 'POST /:id/deny :id',
      removeApplication: 'POST /:id/removeApplication :id',
    },
  },
  OfficeEntryLog: {
    patch: 'PATCH',
    belongsTo: ['person'],
    operations: {
      addEntry: 'POST /addEntry firstName lastName tested personId',
    },
  },
  AppLog: {
    patch: 'PATCH',
    belongsTo: ['person'],
    operations: {
      uploadLog: 'POST /uploadLog :id _',
    },
  },
  NexaraLog: { patch: 'PATCH', belongsTo: ['iotNexaraSwitch'] },
  NexaraSwitchSnapshot: { patch: 'PATCH', belongsTo: ['iotNexaraSwitch'] },
  IotMma: {
    patch: 'PUT',
    belongsTo: ['residence'],
    operations: {
      identify: 'POST /:id/identify :id seconds',
    },
  },
  IotBridge: {
    patch: 'PUT',
    belongsTo: ['residence'],
    hasMany: ['iotSwitches', 'vsWiFiLogs'],
    operations: {
      removeIotBridge: 'POST /:id/removeIotBridge :id',
      discover: 'GET /:id/discover :id',
      identify: 'POST /:id/identify :id seconds',
      getNodeScanList: 'GET /:id/getNodeScanList :id enrolled={}',
    },
  },
  SchlageIntegration: {
    patch: 'PATCH',
    belongsTo: ['residence'],
    hasMany: ['schlageActions', 'schlageLocks'],
    operations: {
      authorization: 'GET /authorization _ _',
      handleEvent: 'POST /handleEvent _',
    },
  },
  SchlageAction: {
    patch: 'PATCH',
    belongsTo: ['iotSwitch', 'residentialActivity', 'residentialScene', 'residentialRoom', 'schlageIntegration'],
  },
  SchlageLock: { patch: 'PATCH', belongsTo: ['schlageIntegration'] },
  MscDevice: { patch: 'PUT', hasOne: ['mscFixture'] },
  MscFixture: { patch: 'PUT' },
} as const satisfies Record<string, ModelEntry>;

/**
 * A union of the literal keys. It survives because the table is checked with `satisfies`; an
 * annotation as `Record<string, ModelEntry>` would widen it to `string`. A new entry extends the
 * union by itself, and a misspelt model name fails to compile.
 */
export type ModelName = keyof typeof modelTable;
/**
 * The words are spelt like the fields of `ModelEntry`, which is what lets `entry[kind]` compile
 * here and in the services. A further kind needs a field there, a place in `relationKinds` and
 * templates in the services' `relationOperations`. It would count as one whose key lies with the
 * other model unless `relationDefinition` learns otherwise.
 */
export type RelationKind = 'belongsTo' | 'hasOne' | 'hasMany' | 'hasManyThrough';

/**
 * One relation as seen from the model that lists it. The same link seen from the other end is a
 * definition of its own with the keys swapped: "areas" of Installation goes from `id` to
 * `installationId`, and "installation" of Area from `installationId` to `id`.
 */
export interface RelationDefinition {
  /**
   * Spelt as in the table, and also the key under which `ModelDefinition.relations` holds this
   * object.
   */
  name: string;
  /**
   * Tells which end has the foreign key: with `belongsTo` it is `keyFrom`, with the three other
   * kinds `keyTo`.
   */
  relationType: RelationKind;
  /** The model behind the relation. Kinds that have no entry of their own (access tokens, …) go by their singular. */
  model: string;
  /**
   * The same string as `model`; `relationDefinition` fills both from one value.
   */
  type: string;
  /** Property of this model, and the property of the other one that holds the same value. */
  keyFrom: string;
  /**
   * `id` for `belongsTo`. Otherwise a key named after the owner, such as `residenceId` for the
   * relations of Residence, unless `unusualRelations` gives another.
   */
  keyTo: string;
}

/**
 * A table entry with its defaults filled in: path, properties and relations are there even where
 * the entry says nothing of them, so a reader needs no fallbacks. The patch verb and the
 * operations aren't carried over; whoever needs those reads them from `modelTable`.
 */
export interface ModelDefinition {
  name: ModelName;
  /**
   * Derived from the name even where the entry has a `path`, so the two can differ: Person has the
   * plural "Persons" and the path "Person". Requests go by the path.
   */
  plural: string;
  path: string;
  /**
   * A literal type, because `relationDefinition` builds its key pairs on `id` as the identifier of
   * every model.
   */
  idName: 'id';
  /**
   * By property name, which each value repeats. Except for MscDevice only `id` is listed, so a
   * property that is absent here may still exist: Permission has relations that start from
   * `personId`, yet `personId` isn't among its properties.
   */
  properties: Record<string, { name: string; type: string }>;
  /**
   * By relation name, in the order of `relationKinds` and, within a kind, of the entry. It is an
   * empty object for a model without relations, such as HolidayDefinition.
   */
  relations: Record<string, RelationDefinition>;
}

/**
 * Sets the order in which a definition lists its relations. The type checks each word but not that
 * all four are present: a kind left out here would vanish from every `ModelDefinition` without a
 * compile error, while the services, which go by their own templates, would still have it.
 */
const relationKinds: readonly RelationKind[] = ['belongsTo', 'hasOne', 'hasMany', 'hasManyThrough'];

/** Relations whose name isn't that of the model behind them, with the key where it isn't named after the owner. */
const unusualRelations: Readonly<Record<string, { model: string; keyTo?: string }>> = {
  onHomeActivities: { model: 'ResidentialActivity', keyTo: 'onHomeId' },
  onAwayActivities: { model: 'ResidentialActivity', keyTo: 'onAwayId' },
  onHome: { model: 'Residence' },
  onAway: { model: 'Residence' },
  people: { model: 'Person' },
};

/**
 * Maps a property to the name of its type. `modelDefinition` expands each pair, so `serial:
 * 'string'` becomes `serial: { name: 'serial', type: 'string' }`. `id` has to stand here as well,
 * because this object takes the place of the default `{ id: 'number' }` and isn't merged with it.
 */
const mscDeviceProperties = {
  id: 'number',
  created: 'Date',
  lastUpdated: 'Date',
  serial: 'string',
  mscFixtureId: 'number',
  installed: 'boolean',
};

/**
 * Activity gives "Activities", IotSwitch gives "IotSwitches" and Area gives "Areas". A final "y"
 * is turned whatever letter comes before it, and other irregular plurals aren't known, so a model
 * whose segment differs needs a `path`. A changed rule moves the request paths of the models that
 * rely on it, and the words by which their relations are found.
 */
const pluralOf = (name: string) =>
  name.endsWith('y') ? `${name.slice(0, -1)}ies` : name.endsWith('ch') ? `${name}es` : `${name}s`;
/**
 * The last resort for relations that match no entry. "ies" has to be handled before the plain "s",
 * or "activities" would end as "activitie". The ending "ches" isn't undone, so a relation like
 * "iotSwitches" depends on being found in `modelsByRelationName` first. Words without a plural
 * ending, such as "tokenHistory", come back unchanged.
 */
const singularOf = (name: string) => name.replace(/ies$/, 'y').replace(/s$/, '');
/**
 * Touches the first letter only and keeps the inner capitals: "accessToken" becomes "AccessToken".
 * An empty string stays empty, since `charAt` gives an empty string there and doesn't throw.
 */
const capitalize = (name: string) => name.charAt(0).toUpperCase() + name.slice(1);

/** "IotSwitch" gives "iotSwitchId", "KKBLEDevice" gives "kkbleDeviceId". */
const keyNamedAfter = (model: string) =>
  `${model.replace(/^([A-Z]+(?=[A-Z][a-z])|[A-Z])/, (start) => start.toLowerCase())}Id`;

/**
 * Keeps the order of the table, because `Object.keys` returns such keys in the order in which they
 * were written. The cast restores the literal names, as `Object.keys` is typed to return plain
 * strings.
 */
export const modelNames = Object.keys(modelTable) as ModelName[];
/**
 * Widens an entry from its literal type to `ModelEntry`. In the literal types a field that some
 * model doesn't declare can't be read from the union; after widening it is an optional field that
 * may be undefined, which is what the `??` in `pathOf` and `modelDefinition` builds on.
 */
const entryOf = (name: ModelName): ModelEntry => modelTable[name];
/**
 * Comes without a slash at either end, while the paths of operations begin with one: "Person" and
 * "/:id/verify" make "Person/:id/verify". An explicit `path` is taken exactly as written,
 * including its case, as "ifttt" shows.
 */
export const pathOf = (name: ModelName) => entryOf(name).path ?? pluralOf(name);

/**
 * Up to three words lead to each model: IotSwitch is found under "iotswitch" and "iotswitches".
 * Lower case bridges names that differ in their capitals, so "kkbleDevice" finds KKBLEDevice. If
 * two models shared a word, the later entry would win. The map is filled while the module loads,
 * so it has to stand below `pluralOf`, `modelNames` and `pathOf`, which can't be used before their
 * own lines have run.
 */
const modelsByRelationName = new Map(
  modelNames.flatMap((name) => [name, pluralOf(name), pathOf(name)].map((word) => [word.toLowerCase(), name] as const)),
);

/**
 * Works a relation out from the owner, the kind and the name, without a look at the other model's
 * entry. It doesn't fail on an unknown name: "accessTokens" matches no entry and gives the model
 * "AccessToken", which isn't a `ModelName`. Check a `model` against `modelNames` before passing it
 * to `modelDefinition`.
 */
function relationDefinition(owner: ModelName, relationType: RelationKind, name: string): RelationDefinition {
  // Found by the relation's name alone, whoever the owner is, so an exception holds for every
  // model that uses the name: "people" means Person in Organization, ManagementTier and
  // NexaraOrganization alike. Ordinary names give undefined.
  const unusual = unusualRelations[name];
  // From the surest source to the weakest. "onHome" is settled by the exceptions,
  // "residentialAreas" by the map, and "roleMappings" only by its singular, as "RoleMapping". With
  // the last two swapped, "kkbleTripData" would become "KkbleTripData" and miss its model.
  const model = unusual?.model ?? modelsByRelationName.get(name.toLowerCase()) ?? capitalize(singularOf(name));
  // Both ends of a link have to name the same key. "onHome" of ResidentialActivity gives
  // `onHomeId` and `id`, since a `belongsTo` key follows the relation's name and not the model
  // Residence behind it. "onHomeActivities" of Residence therefore needs its `keyTo` from the
  // exceptions; named after the owner it would be `residenceId`.
  const [keyFrom, keyTo] =
    relationType === 'belongsTo' ? [`${name}Id`, 'id'] : ['id', unusual?.keyTo ?? keyNamedAfter(owner)];
  return { name, relationType, model, type: model, keyFrom, keyTo };
}

/**
 * Expands an entry anew at each call and keeps nothing, so changing a result leaves the table and
 * later results as they are. QpxArea, for example, gets the plural and path "QpxAreas", the
 * property `id`, and the relations "qpxProject", "qpxArea", "qpxControllers" and "qpxAreas" in
 * this order.
 */
export function modelDefinition(name: ModelName): ModelDefinition {
  const entry = entryOf(name);
  const properties = name === 'MscDevice' ? mscDeviceProperties : { id: 'number' };
  // A kind that the entry lacks counts as an empty list. `Object.fromEntries` keeps the last of
  // several equal keys, so a relation name can stand only once in a definition.
  return {
    name,
    plural: pluralOf(name),
    path: pathOf(name),
    idName: 'id',
    properties: Object.fromEntries(Object.entries(properties).map(([key, type]) => [key, { name: key, type }])),
    relations: Object.fromEntries(
      relationKinds.flatMap((kind) =>
        (entry[kind] ?? []).map((relation) => [relation, relationDefinition(name, kind, relation)]),
      ),
    ),
  };
}

export interface OperationArgument {
  /**
   * Without its sign and fallback: ":id={}" gives "id". A "_" keeps that name, so names can repeat
   * within one operation, as in "GET /redirect _ _", and arguments are told apart by position.
   */
  name: string;
  /**
   * Follows from the word's first character alone. "route" therefore doesn't promise a slot in the
   * path: "POST /execute :id" yields `id` with "route" although its path has none, and whoever
   * builds the request has to compare the two and use the query instead.
   */
  place: 'route' | 'query' | 'body' | 'nowhere';
  /** Sent when the argument isn't given. */
  fallback?: unknown;
}

/**
 * An operation text taken apart: "POST /:id/addPerson :id email access" becomes the verb POST, the
 * path "/:id/addPerson" and three arguments, the first for the route and the others for the query.
 */
export interface Operation {
  verb: string;
  /**
   * Relative to the model's own path, with ":id" and ":fk" still unfilled. It is "/" alone for
   * `patchOrCreate`.
   */
  path: string;
  /**
   * The position is the contract: the first value that a caller passes belongs to the first
   * argument, and so on. Even a "nowhere" argument has to stay in the list. In `controlDevice` of
   * OauthToken the leading "_" takes the first value, so that the second one is sent as
   * `accessToken`.
   */
  arguments: OperationArgument[];
}

/**
 * Expects at least a verb and a path, parted by one space. A text that ends there, such as "GET
 * /listRoles", gives an empty list of arguments. Neither the verb nor the path is checked; the
 * only thing that throws is a fallback that isn't JSON.
 */
export function parseOperation(text: string): Operation {
  const [verb, path, ...words] = text.split(' ');
  // Any other first character finds nothing here and falls to "query" through the `??` below.
  // Since "_" is looked up by the first character too, a query value can't have a name that begins
  // with an underscore; inside a name, as in "nest_access_token", it has no effect.
  const places = { ':': 'route', '@': 'body', _: 'nowhere' } as const;
  return {
    verb,
    path,
    arguments: words.map((word) => {
      // "limit={}" splits into "limit" and "{}", while a plain "email" leaves `fallback`
      // undefined. The text has already been cut at spaces and is now cut at "=", so a fallback
      // has to be JSON that contains neither.
      const [sign, fallback] = word.split('=');
      // ":id={}" ends as the name "id", the place "route" and an empty object as fallback. The
      // fallback is a parsed value and not its text, made anew at each parse. The `&&` keeps a
      // missing one undefined, because `JSON.parse(undefined)` would throw.
      return {
        name: sign.replace(/^[:@]/, ''),
        place: places[word.charAt(0) as keyof typeof places] ?? 'query',
        fallback: fallback && JSON.parse(fallback),
      };
    }),
  };
}
