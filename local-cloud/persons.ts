import { createHash, randomBytes, scryptSync, timingSafeEqual } from 'node:crypto';
import { Refusal } from './refusal.ts';
import { Fields, Id, Row, Store } from './store.ts';

export interface Mail {
  to: string;
  subject: string;
  links: string[];
}

const day = 24 * 3600;
/** What a token is good for, and for how many seconds. */
const lifetimes = { session: 14 * day, reset: day, verify: 7 * day, invitation: 7 * day };
type Purpose = keyof typeof lifetimes;

const failuresBeforeLock = 5;
const hashOf = (token: string) => createHash('sha256').update(token).digest('hex');
const scrambled = (password: string, salt: string) => scryptSync(password, salt, 32).toString('hex');

/** Accounts, passwords, tokens and mails. Passwords and tokens are kept as hashes only. */
export class Persons {
  readonly mails: Mail[] = [];

  constructor(private readonly store: Store) {}

  byEmail(email: unknown): Row | undefined {
    const wanted = String(email ?? '')
      .trim()
      .toLowerCase();
    return this.store.all('Person').find((person) => String(person.email).toLowerCase() === wanted);
  }

  /** A new person with the account that homes are created under. */
  create({ password, ...fields }: Fields): Row {
    const email = this.freeEmail(fields.email);
    if (typeof password !== 'string' || !password) throw new Refusal(422, 'A password is needed.');
    const person = this.store.add('Person', { emailVerified: false, ...fields, email });
    const account = this.store.add('ResidentialAccount', {});
    this.store.add('ResidentialPermission', {
      personId: person.id,
      residentialAccountId: account.id,
      residenceId: null,
    });
    this.setPassword(person.id, password);
    return person;
  }

  /** The address as it will be stored. Refuses one that another person has. */
  freeEmail(email: unknown, owner?: Id): string {
    if (typeof email !== 'string' || !/^\S+@\S+$/.test(email.trim()))
      throw new Refusal(422, 'A valid email address is needed.');
    const holder = this.byEmail(email);
    if (holder && holder.id !== owner) throw new Refusal(422, 'Email already exists.', 'EMAIL_EXISTS');
    return email.trim();
  }

  login(email: unknown, password: unknown): Row {
    const person = this.byEmail(email);
    const secret = person && this.store.get('Password', person.id);
    if (secret && secret.failures >= failuresBeforeLock) {
      throw new Refusal(403, 'Too many failed logins. Reset the password.', 'LOGIN_LOCKED');
    }
    if (!person || !this.hasPassword(person.id, password)) {
      if (secret) this.store.update('Password', secret.id, { failures: secret.failures + 1 });
      throw new Refusal(401, 'login failed', 'LOGIN_FAILED');
    }
    this.store.update('Password', person.id, { failures: 0 });
    return person;
  }

  hasPassword(personId: Id, password: unknown): boolean {
    const secret = this.store.get('Password', personId);
    if (!secret || typeof password !== 'string') return false;
    return timingSafeEqual(Buffer.from(secret.hash), Buffer.from(scrambled(password, secret.salt)));
  }

  setPassword(personId: Id, password: string): void {
    const salt = randomBytes(16).toString('hex');
    this.store.add('Password', { salt, hash: scrambled(password, salt), failures: 0 }, personId);
  }

  /** A new token. It begins with a letter: an all-digit text would come back from the app's storage as a number. */
  issue(purpose: Purpose, holder: Fields) {
    const id = `t${randomBytes(24).toString('hex')}`;
    const ttl = lifetimes[purpose];
    const { created } = this.store.add('Token', { ...holder, purpose, expires: Date.now() + ttl * 1000 }, hashOf(id));
    return { id, ttl, created };
  }

  token(id: unknown, purpose: Purpose = 'session'): Row | undefined {
    const token = typeof id === 'string' ? this.store.get('Token', hashOf(id)) : undefined;
    return token?.purpose === purpose && token.expires > Date.now() ? token : undefined;
  }

  /** Ends the sessions of a person, but for the one that is kept. */
  endSessions(personId: Id, kept?: Id): void {
    for (const token of this.store.where('Token', { personId, purpose: 'session' })) {
      if (token.id !== kept) this.store.remove('Token', token.id);
    }
  }

  /** Takes everything away by which a deleted person could still be known. */
  forget(personId: Id): void {
    for (const token of this.store.where('Token', { personId })) this.store.remove('Token', token.id);
    this.store.remove('Password', personId);
  }

  mail(to: string, subject: string, ...links: string[]): void {
    this.mails.push({ to, subject, links });
  }
}
