import { type Failure, failedReply } from '../../api/client/serviceReply';
import { keepLoaded, type ProjectLoad } from '../../device/project/projectLoads';

/** Data of the project that reports can ask to have read again, as often as they like. */
export class ReloadedData {
  private kept: ReturnType<typeof keepLoaded> | undefined;
  private running: Promise<Failure | undefined> | undefined;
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
   * meanwhile. Gives the failure, if there is one.
   */
  reload(): Promise<Failure | undefined> {
    this.isDue = true;
    this.running ??= this.readWhileDue();
    return this.running;
  }

  private async readWhileDue(): Promise<Failure | undefined> {
    let failure: Failure | undefined;
    try {
      do {
        this.isDue = false;
        failure = this.kept ? await this.kept.reload() : failedReply();
      } while (this.isDue);
      return failure;
    } finally {
      this.running = undefined;
    }
  }
}
