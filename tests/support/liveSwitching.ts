import { expect, onTestFinished } from 'vitest';
import { LeverDirection } from '../../web/veskos/foundation/enums/deskConfig';
import { RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import { useEditorStore } from '../../web/veskos/layers/layerEditorStore';
import { startSwitching } from '../../web/veskos/scenes/switching/startSwitching';
import { tbarDirectionAtom } from '../../web/veskos/scenes/switching/tbarTravel';
import { transitionsAtom } from '../../web/veskos/scenes/switching/transitions';
import { startLiveDesk } from './liveDesk';
import { namesOf, readLookOnAir } from './looks';
import { A, MAIN } from './showBench';

export const readShown = (region = RegionFlag.PGM) => namesOf(useEditorStore.getState().layerList, region);

/** Waits until no screen is held and no transition is drawn. */
export const untilAtRest = () =>
  expect
    .poll(() => {
      const { screenBlockList, isTBarStart, tbarPercent } = useEditorStore.getState();
      return { screenBlockList, isTBarStart, tbarPercent, transitions: transitionsAtom.get() };
    })
    .toEqual({ screenBlockList: [], isTBarStart: false, tbarPercent: 0, transitions: {} });

/** Starts the live console with its desk, following cuts and takes. */
export async function startLiveSwitching(options?: Parameters<typeof startLiveDesk>[0]) {
  const live = await startLiveDesk({ rereads: true, ...options });
  const { service } = live;
  onTestFinished(startSwitching());
  onTestFinished(() => tbarDirectionAtom.set(LeverDirection.up));

  return {
    ...live,
    readOnAir: () => readLookOnAir(service),
    readTbar: (guid = MAIN) => service.state.devices[A]?.screenList.find((one) => one.guid === guid)?.tbar.percent,
  };
}
