import { type Failure, failedReply } from '../../api/client/serviceReply';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { logger } from '../../foundation/logging/logger';
import { stopAll } from '../../foundation/utils/stopAll';
import { deviceManager } from '../core/DeviceManager';
import { Retry } from '../core/Retry';
import type { WsWorker } from '../protocol/WsWorker';
import { findDevices } from './findDevices';
import { reloadProjectDevices } from './followDeviceLists';
import { closeProject, reopenProject } from './projectActions';

/**
 * How many lists in a row lack the open project when it counts as gone. The first ones of a service that has just
 * started may be incomplete, and the project would be closed in the middle of a show.
 */
const ABSENCES_OF_GONE = 5;

/**
 * Reads the devices and projects on every new connection to the service, because all reports are lost while there is no
 * connection. Returns a function that stops this.
 */
export function followService(wsWorker: WsWorker): () => void {
  const retry = new Retry();
  let connection = 0;
  let absences = 0;

  function dropConnection(): void {
    connection++;
    absences = 0;
    retry.reset();
    for (const sn of deviceManager.getDeviceSNList()) {
      deviceManager.stopLoading(sn);
      deviceManager.noteAllMissed(sn);
    }
  }

  /**
   * Reads the lists until that succeeds. An error counts as a refusal, or no switch would work until the next start.
   */
  async function catchUp(): Promise<void> {
    const own = connection;
    const failure = await readAll(own).catch((error) => {
      logger.error('[followService] the lists of the service could not be taken in', error);
      return failedReply('unreadable lists');
    });
    if (!failure || own !== connection) return;
    serviceConnectionAtom.set({ state: 'refused', failure });
    retry.later(catchUp);
  }

  async function readAll(own: number): Promise<Failure | undefined> {
    const failure = await findDevices();
    if (failure || own !== connection) return failure;

    const { project, projectList } = useProjectDeviceStore.getState();
    if (!useDeviceListStore.getState().deviceInitFinished) {
      reopenProject();
      useDeviceListStore.setState({ deviceInitFinished: true });
    } else if (project && !projectList.some(({ identify }) => identify === project.identify)) {
      if (++absences < ABSENCES_OF_GONE) return failedReply('the open project is not listed');
      closeProject();
    } else {
      reloadProjectDevices();
    }
    serviceConnectionAtom.set({ state: 'connected' });
    return undefined;
  }

  const stopListening = wsWorker.on('CONNECTION_CHANGE', async (isOpen) => {
    dropConnection();
    if (isOpen) await catchUp();
    else serviceConnectionAtom.set({ state: 'lost' });
  });
  return stopAll(stopListening, dropConnection);
}
