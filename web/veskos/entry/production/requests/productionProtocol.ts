import { pause } from '../../../../common/pause';
import type { ServiceReply } from '../../../api/client/serviceReply';
import { putVideoStationAgingtestNotify } from '../../../api/endpoints/productionTests';
import { listenToServiceReports } from '../../../device/reports/reportBus';
import { ProductionTestCommand } from '../../../foundation/enums/consoleSettings';
import type { ProductionTestItem } from '../../../foundation/enums/productionTests';
import { DeviceReportTag } from '../../../foundation/enums/reportTags';
import type { PageReport } from '../../../foundation/types/pageReport';

/** What a console reports of the test with this number. The other fields are that test's own. */
export interface ProductionReading {
  operationType: ProductionTestItem;
}

export interface ProductionNotice {
  action: ProductionTestCommand;
  operationType?: ProductionTestItem;
  [field: string]: unknown;
}

/** How long a start waits, because the console needs this time to end the test before. */
export const START_DELAY_MS = 200;

/** How many notices were sent for each test. A start that waits is dropped when the test was stopped meanwhile. */
const noticeCounts = new Map<ProductionTestItem | undefined, number>();

/**
 * Tells the console to start, stop or reset a test. Only a start waits a little, and calls back with the console's
 * answer.
 */
export async function notifyProductionTest(
  notice: ProductionNotice,
  onStarted?: (reply: ServiceReply) => void,
): Promise<ServiceReply | undefined> {
  const { action, operationType } = notice;
  const count = (noticeCounts.get(operationType) ?? 0) + 1;
  noticeCounts.set(operationType, count);
  if (action !== ProductionTestCommand.start) return putVideoStationAgingtestNotify(notice);

  await pause(START_DELAY_MS);
  if (noticeCounts.get(operationType) !== count) return undefined;
  const reply = await putVideoStationAgingtestNotify(notice);
  onStarted?.(reply);
  return reply;
}

/** Calls back with each reading of one test. Gives the function that ends it. */
export const followProductionReadings = <Reading extends ProductionReading>(
  operationType: ProductionTestItem,
  onReading: (reading: Reading) => void,
): (() => void) =>
  listenToServiceReports({
    [DeviceReportTag.productionProtocolTag]: ({ protocolData }: PageReport<Reading>) => {
      if (protocolData?.operationType === operationType) onReading(protocolData);
    },
  });
