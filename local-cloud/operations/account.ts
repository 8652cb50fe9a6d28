/*
 * Handles a person's account from sign-up to a changed password. The handlers are grouped by
 * whether the caller needs a session. Persons issues a token for each purpose, and for reset and
 * verify a mail carries it out in a link. The token comes back in the query, where the handler for
 * that step asks for the same purpose before it changes anything.
 */
import { Reply } from '../http.ts';
import { Persons } from '../persons.ts';
import { Refusal } from '../refusal.ts';
import { Row } from '../store.ts';
import { ok, Operations, record } from './operation.ts';

/**
 * Milliseconds between two reset mails to the same person.
 */
const resetPause = 60_000;

export const accountOperations: Operations = {
  withoutSession: {
    'Person.create': ({ persons }, { body, origin }) => {
      // The members are picked by name, so nothing else in the body gets into the new account.
      const { email, password, firstName, lastName, phone, registeredVia, clientId } = record(body);
      const person = persons.create({ email, password, firstName, lastName, phone, registeredVia, clientId });
      sendVerification(persons, person, origin);
      return person;
    },

    'Person.login': ({ persons }, { body, query }) => {
      const { email, password } = record(body);
      const person = persons.login(email, password);
      const token = persons.issue('session', { personId: person.id });
      return { ...token, userId: person.id, ...(query['include'] === 'user' && { user: person }) };
    },

    'Person.logout': ({ store, persons }, { query }) => {
      const token = persons.token(query['access_token']);
      // Logging out with a token that is not found changes nothing and is no error.
      if (token) store.remove('Token', token.id);
    },

    'Person.resetPassword': ({ store, persons }, { body, origin }) => {
      const person = persons.byEmail(record(body)['email']);
      if (!person) throw new Refusal(404, 'Email not found', 'EMAIL_NOT_FOUND');
      // There is no separate timer: the creation time of the stored reset tokens tells whether a
      // mail went out within the last minute.
      const justSent = store
        .where('Token', { personId: person.id, purpose: 'reset' })
        .some((token) => Date.now() - Date.parse(token.created) < resetPause);
      if (justSent) throw new Refusal(429, 'A reset email has already been sent. Please wait a minute.');
      const { id } = persons.issue('reset', { personId: person.id });
      persons.mail(person.email, 'Reset your password', `${origin}/reset-password?access_token=${id}`);
      return ok;
    },

    'Person.applyPassword': ({ store, persons }, { query }) => {
      const { password, confirmation, tokenId } = query;
      // This check comes before the token is used, so after a mismatch the same link still works.
      if (!password || password !== confirmation) throw new Refusal(400, 'The passwords do not match.');
      const token = persons.token(tokenId, 'reset');
      if (!token) throw new Refusal(400, 'The link has expired or was used before.');
      // From here on the link is spent; a second call with it ends in the refusal above.
      store.remove('Token', token.id);
      persons.setPassword(token.personId, password);
      persons.endSessions(token.personId);
      return ok;
    },

    'Person.confirm': ({ store, persons }, { query }) => {
      const token = persons.token(query['token'], 'verify');
      // The token alone is not enough: its person, as text, has to equal the uid in the link.
      if (!token || String(token.personId) !== query['uid']) throw new Refusal(400, 'The link has expired.');
      store.update('Person', token.personId, { emailVerified: true });
      return new Reply(302, { location: '/registration-successful' });
    },
  },

  withSession: {
    'Person.changePassword': ({ persons }, { body, personId }) => {
      const { oldPassword, newPassword } = record(body);
      // A session does not replace the current password, which is asked for again before a new one
      // is accepted.
      if (!persons.hasPassword(personId!, oldPassword))
        throw new Refusal(400, 'Invalid current password', 'INVALID_PASSWORD');
      if (typeof newPassword !== 'string' || !newPassword) throw new Refusal(422, 'A new password is needed.');
      persons.setPassword(personId!, newPassword);
      return ok;
    },

    'Person.verifyEmail': ({ persons }, { origin }, person) => {
      sendVerification(persons, person, origin);
      return ok;
    },
  },
};

/**
 * Serves both sign-up and a repeated request; each call issues a new token and puts it into the
 * link that Person.confirm reads.
 */
function sendVerification(persons: Persons, person: Row, origin: string): void {
  const { id } = persons.issue('verify', { personId: person.id });
  persons.mail(person.email, 'Verify your email', `${origin}/api/Person/confirm?uid=${person.id}&token=${id}`);
}
