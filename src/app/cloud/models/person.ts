import type { NotificationSubscription } from './notification-subscription';
import type { NotificationTrigger } from './notification-trigger';
import { recordClass } from './record-class';

export interface Role {
  id?: number;
  name: string;
}

export interface RoleMapping {
  id: number;
  role: Role;
}

export interface HcsRoleMapping {
  id: number;
  hcsRole: Role;
}

export interface Person {
  id: number;
  email: string;
  firstName: string;
  lastName: string;
  phone?: string | null;
  emailVerified?: boolean;
  /** These three only when an account is made. */
  password?: string;
  registeredVia?: string;
  clientId?: string;
  /** The lists are there when the request included them. */
  roleMappings?: RoleMapping[];
  hcsRoleMappings?: HcsRoleMapping[];
  notificationSubscriptions?: NotificationSubscription[];
  notificationTriggers?: NotificationTrigger[];
}

export const Person = recordClass<Person>('Person');
