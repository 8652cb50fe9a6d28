/**
 * Keeps the two lists of steps that change records on their way out of and into a transport. A
 * layer adds one step to each list, and applySerialTransform runs a list from first to last, each
 * step taking the result of the one before.
 */
export type TransformStep = (record: unknown) => unknown;

/** A matched pair of steps: one wraps every request, the other unwraps every reply. */
export interface TransformLayer {
  request: TransformStep;
  response: TransformStep;
}

interface Transformable {
  requestTransforms: TransformStep[];
  responseTransforms: TransformStep[];
}

export const TransformLayer = {
  createLayer(request: TransformStep, response: TransformStep): TransformLayer {
    return { request, response };
  },

  addTransformLayer(transport: Transformable, layer: TransformLayer): void {
    // Appended, so the new step gets what the earlier ones have finished. The list is replaced,
    // not grown, and a run over the old one is undisturbed.
    transport.requestTransforms = [...transport.requestTransforms, layer.request];
    transport.responseTransforms = [...transport.responseTransforms, layer.response];
  },

  // Steps are found by identity, so pass the layer that was added, not an equal one. If it was
  // added twice, both go.
  removeTransformLayer(transport: Transformable, layer: TransformLayer): void {
    transport.requestTransforms = transport.requestTransforms.filter((step) => step !== layer.request);
    transport.responseTransforms = transport.responseTransforms.filter((step) => step !== layer.response);
  },

  applySerialTransform(value: unknown, steps: readonly TransformStep[]): unknown {
    // Without steps the value comes back unchanged.
    return steps.reduce((result, step) => step(result), value);
  },

  pipe(transport: Transformable, ...layers: TransformLayer[]): void {
    layers.forEach((layer) => TransformLayer.addTransformLayer(transport, layer));
  },

  clear(transport: Transformable, ...layers: TransformLayer[]): void {
    layers.forEach((layer) => TransformLayer.removeTransformLayer(transport, layer));
  },
};

/** Adds and removes the layers of one transport in a chain of calls. */
export class TransformLayerContext<T extends Transformable> {
  private constructor(readonly source: T) {}

  static wrap<T extends Transformable>(transport: T): TransformLayerContext<T> {
    return new TransformLayerContext(transport);
  }

  pipe(...layers: TransformLayer[]): this {
    TransformLayer.pipe(this.source, ...layers);
    return this;
  }

  clear(...layers: TransformLayer[]): this {
    TransformLayer.clear(this.source, ...layers);
    return this;
  }
}
