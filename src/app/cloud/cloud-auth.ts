import { inject, Injectable, signal } from '@angular/core';
import { CloudStorage, parseStoredText } from '../core/storage/cloud-storage';
import { CloudAccessToken } from './cloud-access-token';
import { CloudTokenStorage } from './cloud-api.module';
import type { Person } from './models/person';

/** Each member of the access token is stored under this text and the member's name. */
export const CloudTokenKeyPrefix = '$HarlundCloud$';

type TokenField = keyof CloudAccessToken;
const storedFields: readonly TokenField[] = ['id', 'user', 'userId', 'created', 'ttl', 'rememberMe'];

/**
 * Links and older installations hand over the user's id as text, and a store that reads JSON gives an all-digit
 * token id back as a number. Both are compared with the cloud's own values later on.
 */
function withProperIds(token: CloudAccessToken): CloudAccessToken {
  const { id, userId } = token as { id: unknown; userId: unknown };
  if (typeof id === 'number') token.id = String(id);
  if (typeof userId === 'string' && /^\d+$/.test(userId)) token.userId = Number(userId);
  return token;
}

/** Holds the access token that every cloud request carries, and keeps it in storage member by member. */
@Injectable({ providedIn: 'root', useFactory: () => new CloudAuth(inject(CloudTokenStorage)) })
export class CloudAuth {
  readonly prefix = CloudTokenKeyPrefix;
  private readonly token = signal(new CloudAccessToken());

  // Other holders are made by hand over a store of their own.
  // eslint-disable-next-line @angular-eslint/prefer-inject
  constructor(protected readonly storage: CloudStorage) {
    this.reload();
  }

  /** Holds what the storage has now, and nothing else. */
  protected reload(): void {
    const fields = Object.fromEntries(storedFields.map((field) => [field, this.load(field)]));
    this.token.set(withProperIds(new CloudAccessToken(fields)));
  }

  setRememberMe(isRemembered: boolean): void {
    this.token.update((token) => new CloudAccessToken({ ...token, rememberMe: isRemembered }));
  }

  setUser(user: Person): void {
    this.setToken({ user });
  }

  /** Members that are given win, also when they are null. */
  setToken(fields: Partial<CloudAccessToken>): void {
    this.token.update((token) => withProperIds(new CloudAccessToken({ ...token, ...fields })));
    this.save();
  }

  getToken(): CloudAccessToken {
    return this.token();
  }

  getAccessTokenId(): string | null {
    return this.token().id;
  }

  getCurrentUserId(): number | null {
    return this.token().userId;
  }

  getCurrentUserData(): Person | null {
    const { user } = this.token();
    return (typeof user === 'string' ? parseStoredText(user) : user) as Person | null;
  }

  save(): boolean {
    const token = this.token();
    const lives = token.rememberMe === true && Number(token.ttl) > 0;
    const expires = lives ? new Date(Date.now() + Number(token.ttl) * 1000) : undefined;
    for (const field of storedFields) this.persist(field, token[field], expires);
    return true;
  }

  load(field: TokenField): unknown {
    const value = this.storage.get(this.prefix + field);
    return value === 'null' ? null : (value ?? null);
  }

  /** Ends the sign-in that is held. One that another browser tab has stored meanwhile stays. */
  clear(): void {
    const stored = this.load('id');
    if (stored === null || String(stored) === this.token().id) {
      for (const field of Object.keys(this.token())) this.storage.remove(this.prefix + field);
    }
    this.token.set(new CloudAccessToken());
  }

  persist(field: string, value: unknown, expires?: Date): void {
    try {
      const stored = typeof value === 'object' || value === undefined ? JSON.stringify(value ?? null) : value;
      this.storage.set(this.prefix + field, stored, expires);
    } catch (error) {
      console.error('Cannot access local/session storage:', error);
    }
  }
}
