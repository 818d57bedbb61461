import { tellNewest } from '../../../common/tellNewest';
import { type Failure, failedReply } from '../../api/client/serviceReply';
import { keepLoaded, type ProjectLoad } from '../../device/project/projectLoads';

/** Data of the project that reports can ask to have read again, as often as they like. */
export class ReloadedData {
  private kept: ReturnType<typeof keepLoaded> | undefined;
  private failure: Failure | undefined;
  /** Tells the page the newest data. A read that is under way may be too old, so one more follows it. */
  private readonly tellPage = tellNewest(async () => {
    this.failure = this.kept ? await this.kept.reload() : failedReply();
  });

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

  /** Reads the data again, once for all who ask meanwhile. Gives the failure, if there is one. */
  async reload(): Promise<Failure | undefined> {
    await this.tellPage('');
    return this.failure;
  }
}
