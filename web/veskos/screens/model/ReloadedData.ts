import { keepLoaded, type ProjectLoad } from '../../device/project/projectLoads';

/** Data of the project that reports can ask to have read again, as often as they like. */
export class ReloadedData {
  private kept: ReturnType<typeof keepLoaded> | undefined;
  private running: Promise<void> | undefined;
  private isDue = false;

  constructor(private readonly projectLoad: ProjectLoad) {}

  /** Keeps the data loaded. Gives the function that ends it. */
  start(): () => void {
    const kept = keepLoaded(this.projectLoad);
    this.kept = kept;
    return () => {
      kept();
      this.kept = undefined;
      this.projectLoad.clear();
    };
  }

  /**
   * Reads the data again. A read that is under way may be too old, so one more follows it, and serves all who asked
   * meanwhile.
   */
  reload(): Promise<void> {
    this.isDue = true;
    this.running ??= this.readWhileDue();
    return this.running;
  }

  private async readWhileDue(): Promise<void> {
    try {
      do {
        this.isDue = false;
        await this.kept?.reload();
      } while (this.isDue);
    } finally {
      this.running = undefined;
    }
  }
}
