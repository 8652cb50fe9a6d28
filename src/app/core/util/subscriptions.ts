import { Observable, Subject, Unsubscribable } from 'rxjs';

type Held = Unsubscribable & { readonly closed?: boolean };

/** Holds the subscriptions of one owner, a page or a service, and ends them together. */
export class RxSubscriptionContext {
  private held: Held[] = [];

  add(subscription: Held): void {
    this.addMany([subscription]);
  }

  addMany(subscriptions: readonly Held[]): void {
    this.held = [...this.held.filter((held) => !held.closed), ...subscriptions];
  }

  push(...subscriptions: Held[]): void {
    this.addMany(subscriptions);
  }

  /** Ends what is held and holds the given subscription instead. */
  set(subscription: Held): void {
    this.setMany(subscription);
  }

  setMany(...subscriptions: Held[]): void {
    this.clear();
    this.addMany(subscriptions);
  }

  clear(): void {
    const ended = this.held;
    this.held = [];
    ended.forEach((subscription) => subscription.unsubscribe());
  }

  isActive(): boolean {
    return this.held.some((held) => !held.closed);
  }
}

export const RxLambda = {
  /** A view of the subject that can be subscribed to but not pushed into. */
  mask<T>(subject: Subject<T>): Observable<T> {
    return subject.asObservable();
  },

  unsubscribe(subscription?: Unsubscribable | null): void {
    subscription?.unsubscribe();
  },

  unsubscribeMap(subscriptions?: Record<string, Unsubscribable | null | undefined> | null): void {
    Object.values(subscriptions ?? {}).forEach(RxLambda.unsubscribe);
  },
};
