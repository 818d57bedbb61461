import { logger } from '../logging/logger';

/** Holds the page's only instance of a class. It is made on first use, or comes from the code that started the page. */
export class SharedSlot<Instance> {
  private instance?: Instance;

  constructor(
    private readonly create: () => Instance,
    private readonly replacedWarning: string,
  ) {}

  get(): Instance {
    this.instance ??= this.create();
    return this.instance;
  }

  /** Gives the instance if there is one, without making it. */
  peek(): Instance | undefined {
    return this.instance;
  }

  /** Takes over an instance. The contents of an earlier one are not copied. */
  adopt(shared: Instance | null | undefined): void {
    if (!shared) return;
    if (this.instance && this.instance !== shared) logger.warn(this.replacedWarning, { reason: 'cross-chunk-sync' });
    this.instance = shared;
  }
}
