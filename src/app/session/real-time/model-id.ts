import { ModelId } from './real-time-message';

/** Ids of these are texts, also when all their characters are digits. */
const modelsWithTextIds = ['ResidentialBreakerPanel', 'ResidentialBreaker', 'HcsApp'];

/** Ids from a route are texts, ids of most records are numbers: gives the id as the cloud and the tables write it. */
export function normalizeModelId(modelName: string, id: ModelId): ModelId {
  if (modelsWithTextIds.includes(modelName)) return String(id);
  return typeof id === 'string' && /^\d+$/.test(id) ? Number(id) : id;
}
