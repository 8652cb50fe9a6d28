/** Makes cloud records of one kind: `new Residence({ name })` holds exactly the given fields, as a copy. */
export interface RecordClass<T extends object = object> {
  new (fields?: Partial<T>): T;
  getModelName(): string;
  factory(record: Partial<T>): T;
}

const recordClasses = new Map<string, RecordClass>();

/** One class a model, whoever asks first. Its name is kept apart because production builds rename classes. */
export function recordClass<T extends object = object>(modelName: string): RecordClass<T> {
  let known = recordClasses.get(modelName);
  if (!known) {
    known = class {
      static getModelName = () => modelName;
      static factory = (record: object) => new this(record);

      constructor(fields?: object) {
        Object.assign(this, fields);
      }
    };
    recordClasses.set(modelName, known);
  }
  return known as RecordClass<T>;
}
