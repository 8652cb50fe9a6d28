import { Injectable } from '@angular/core';
import { ModelDefinition, modelDefinition, modelNames } from './model-table';
import { RecordClass, recordClass } from './models/record-class';

export interface CloudModel extends RecordClass {
  getModelDefinition(): ModelDefinition;
}

/** All models of the cloud by name. */
@Injectable({ providedIn: 'root' })
export class CloudModelRegistry {
  private readonly models = new Map<string, CloudModel>(
    modelNames.map((name) => [
      name,
      Object.assign(recordClass(name), { getModelDefinition: () => modelDefinition(name) }),
    ]),
  );

  get(name: string): CloudModel | undefined {
    return this.models.get(name);
  }

  getAll(): ReadonlyMap<string, CloudModel> {
    return this.models;
  }

  getModelNames(): string[] {
    return [...this.models.keys()];
  }
}
