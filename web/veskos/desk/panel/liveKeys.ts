import { createStore } from 'zustand/vanilla';
import { newestOnly } from '../../../common/newestOnly';
import { isSuccess } from '../../api/client/serviceReply';
import { getVideoStationKeyActiveCustom } from '../../api/endpoints/stationRequests';
import { Retry } from '../../device/core/Retry';
import { WsWorker } from '../../device/protocol/WsWorker';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { ConsoleDeviceModel, type ConsoleType } from '../../foundation/enums/deskConfig';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { logger } from '../../foundation/logging/logger';
import { keysStateAtom } from '../../foundation/stores/deskAtoms';
import type { CustomConfig } from '../../foundation/types/deskConfig';
import type { KeyBizState } from '../../foundation/types/deskKeys';
import type { PageReport } from '../../foundation/types/pageReport';
import { stopAll } from '../../foundation/utils/stopAll';
import { mergeKeyStates } from './mergeKeyStates';

interface LiveKeys {
  /** Whether there is a connection. It is undefined until the first attempt has ended. */
  isConnected?: boolean;
  /** The layout of the keys that is in use. After a failure it is the last one that could be read. */
  config?: CustomConfig;
  hasFailed: boolean;
}

export const liveKeysStore = createStore<LiveKeys>(() => ({ hasFailed: false })); // @owner page

/**
 * Follows the keys of the service's own desk, for a page that shows nothing else. Such a page knows no device and has
 * no command worker, or each key would act twice. The main page has both, and shows the keys only as a guest. Gives the
 * function that ends it.
 */
export function startLiveKeys(consoleType: ConsoleType, isGuest = false): () => void {
  const deviceModel = ConsoleDeviceModel[consoleType];
  const wsWorker = new WsWorker(ConfigManage.getCfg()?.wsURL ?? '');
  if (!isGuest) GlobalInstances.getInstance().setWsWorker(wsWorker);
  const retry = new Retry();
  const loads = newestOnly();

  async function load(): Promise<void> {
    const isNewest = loads.begin();
    const reply = await getVideoStationKeyActiveCustom({ deviceModel });
    if (!isNewest()) return;
    const isReadable = isSuccess(reply) && Array.isArray(reply.data?.areaList);
    if (isReadable) {
      retry.reset();
      liveKeysStore.setState({ config: reply.data, hasFailed: false });
    } else {
      retry.later(load);
      logger.error('[liveKeys] the layout of the keys could not be read', reply);
      liveKeysStore.setState({ hasFailed: true });
    }
  }

  function receive({ tag, protocolHeader, protocolData }: PageReport): void {
    // A small console signs its reports, which are about other keys.
    if (protocolHeader?.sn || !protocolData) return;
    if (tag === Tag.keysStateTag) keysStateAtom.set(mergeKeyStates(keysStateAtom.get(), protocolData as KeyBizState[]));
    if (tag === Tag.deskConfigTag) void load();
  }

  return stopAll(
    () => wsWorker.stop(),
    // The states are forgotten, because the keys of the next model have other numbers.
    () => {
      loads.begin();
      retry.reset();
      liveKeysStore.setState(liveKeysStore.getInitialState(), true);
      // The main page of a hardware console needs the states also without this view.
      if (!isGuest) keysStateAtom.set(undefined);
    },
    wsWorker.on('DATA_REPORT_CHANGE', receive),
    wsWorker.on('CONNECTION_CHANGE', (isConnected) => {
      liveKeysStore.setState({ isConnected });
      // The old states say nothing about the keys now. The service tells them all to a new connection.
      if (!isConnected) keysStateAtom.set(undefined);
      else void load();
    }),
  );
}
