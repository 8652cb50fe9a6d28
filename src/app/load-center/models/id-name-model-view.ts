import { ModelViewContext } from '../../core/util/model-view-context';

/** Any record by its id and name. */
export class IdNameModelView<T extends { id?: string | number; name?: string }> extends ModelViewContext<T> {
  get id(): T['id'] | undefined {
    return this.source?.id;
  }

  get name(): string | undefined {
    return this.source?.name;
  }
}
