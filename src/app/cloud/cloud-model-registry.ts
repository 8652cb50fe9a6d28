import { Injectable } from '@angular/core';
import { ModelDefinition, modelDefinition, ModelName, modelNames, modelTable } from './model-table';
import { RecordClass, recordClass } from './models/record-class';

export interface CloudModel extends RecordClass {
  getModelDefinition(): ModelDefinition;
}

function cloudModel(name: ModelName): CloudModel {
  return Object.assign(recordClass(name), { getModelDefinition: () => modelDefinition(name) });
}

/** All models of the cloud by name. Their classes are made when they are asked for: a start needs few of them. */
@Injectable({ providedIn: 'root' })
export class CloudModelRegistry {
  get(name: string): CloudModel | undefined {
    return Object.hasOwn(modelTable, name) ? cloudModel(name as ModelName) : undefined;
  }

  getAll(): ReadonlyMap<string, CloudModel> {
    return new Map(modelNames.map((name) => [name, cloudModel(name)]));
  }

  getModelNames(): string[] {
    return [...modelNames];
  }
}
