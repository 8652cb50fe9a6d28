export enum ConnectionType {
  AUGUST = 'AUGUST',
  AMAZON_ALEXA = 'AMAZON_ALEXA',
  GOOGLE_ASSISTANT = 'GOOGLE_ASSISTANT',
  IFTTT = 'IFTTT',
  APPLE_HOMEKIT = 'APPLE_HOMEKIT',
  SCHLAGE = 'SCHLAGE',
}

export interface ConnectionAction {
  readonly text: string;
  /** Follows the home's links. */
  readonly hidden: boolean;
  execute(): Promise<unknown>;
}

export type ConnectionActionMap = Partial<Record<'support' | 'integrate' | 'configure' | 'remove', ConnectionAction>>;

/** The card of an outside service, in the language of the moment it was built. */
export interface Connection {
  type: ConnectionType;
  name: string;
  /** May hold line breaks as markup. */
  description: string;
  imageAssetPath: string;
  actionMap: ConnectionActionMap;
  actions: ConnectionAction[];
}
