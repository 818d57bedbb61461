/*
 * Runs `mirrorSources` against a live console with a stub in place of the worker bridge, and reads
 * what it would have sent. Two devices are linked, an input of A is shared with B, and B's entry
 * must then carry the size and name that the input has on A. The group has to exist before the
 * input is shared, and the share has to reach B before the entry is read.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { getLinkedInterfaces } from '../../device/connectors/deviceInputs';
import { handleEditConfirm, shareLinkSources } from '../../device/link/linkGroupCommands';
import { NO_LINK_GROUP } from '../../device/link/linkGroupStore';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import type { WorkerSourcesModel } from '../../worker/modelTypes';
import { mirrorSources } from './mirrorSources';

const [A, B] = ['SIM30006A', 'SIM30006B'];

test('a key makes layers of a shared input by the name and size that it has where it is plugged in', async () => {
  const { other } = await startLiveConsole();
  const sendBizData = vi.fn<(tag: unknown, model: WorkerSourcesModel) => void>();
  onTestFinished(mirrorSources({ sendBizData } as never));
  await handleEditConfirm({
    ...{ linkName: 'Stage', isEdit: false, currentGroupName: '', selectedLinkInfo: NO_LINK_GROUP },
    selectedDevices: [A, B].map((sn) => ({ sn })),
    onSuccess() {},
  });
  await shareLinkSources([1], A);
  await expect.poll(() => getLinkedInterfaces(B)).toHaveLength(1);
  // Reads the latest model sent. Linked inputs are put ahead of the device's own, so the shared
  // one is the first of B's first group. Until it arrives this gives `undefined` or another input,
  // which is why the checks poll.
  const readShared = () => {
    const device = sendBizData.mock.lastCall?.[1].inputInterfaceList.find(({ sn }) => sn === B);
    return device?.signalGroups[0]?.list[0];
  };
  const plugged = readDeviceInterfaceList(A).find(({ interfaceId }) => interfaceId === 1);
  const { width, height } = plugged?.actualThumbTiming ?? {};
  // The size of the current signal is sent under `presetThumbTiming`, so A's actual timing is
  // compared with that field.
  await expect.poll(readShared).toMatchObject({ presetThumbTiming: { width, height } });

  // Only A changes here, yet B's entry must follow. That holds because an entry with linked inputs
  // is built anew and not taken from the kept ones.
  other('PUT interface/general', { sn: A, body: [{ interfaceId: 1, general: { name: 'Spare camera' } }] });
  await expect.poll(readShared).toMatchObject({ general: { name: 'Spare camera' } });
});
