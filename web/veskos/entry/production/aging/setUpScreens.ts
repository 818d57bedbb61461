/*
 * Prepares a device for the ageing test by replacing whatever screens it had with one screen per
 * normal output connector. The old screens are cleared first, then the new ones are created, given
 * their mosaic and finally their timing. Each change is sent as a request, and the steps that
 * change screens then wait until the device store shows the result, because the next step reads
 * its ids and state from that store. What comes back is the finished screens as the store holds
 * them.
 */
import { putScreenMosaic, putScreenThumbTiming } from '../../../api/endpoints/screenOutput';
import {
  createNormalScreen,
  fetchScreenDetail,
  postScreenNormalDelete,
  postScreenNormalUpdate,
} from '../../../api/endpoints/screens';
import { OnOff, ScreenListOperationType, ScreenType } from '../../../foundation/enums/screen';
import { EdidTimingStandard } from '../../../foundation/enums/timing';
import { DeviceStoreKey as Key } from '../../../foundation/stores/deviceStoreKey';
import { readDeviceScreenList } from '../../../foundation/stores/readDeviceSections';
import type { DeviceScreenInfo } from '../../../foundation/types/screen';
import { type Connector, readConnectors } from '../../../screens/allocation/connectors';
import type { TestRun } from '../runner/productionTest';
import { formatProductionText } from '../runner/productionText';
import { needFor, untilRead } from './ageingRequests';

type Run = TestRun<never>;

/** The timing of the screens. Every output can send it, and every display can show it. */
const AGEING_TIMING = {
  width: 1920,
  height: 1080,
  frame: 60,
  interlaced: OnOff.off,
  standardType: EdidTimingStandard.CEA,
};

/** Takes the device out of its screens. Those that other devices share go on without it. */
async function clearScreens(run: Run): Promise<void> {
  const { sn } = run;
  const all = await needFor(run, 'production-log13', fetchScreenDetail({}, { sn }));
  const auxiliary = await needFor(run, 'production-log31', fetchScreenDetail({ screenType: ScreenType.AUX }, { sn }), {
    auxName: 'AUX',
  });
  // MVR screens are left alone. The sets below drop a guid that both answers contain, so no screen
  // is changed or deleted twice.
  const shares = [...all.list, ...auxiliary.list].filter(({ type }) => type !== ScreenType.MVR);
  const own = new Set(shares.filter(({ snList }) => snList.length <= 1).map(({ guid }) => guid));
  const shared = new Set(shares.filter(({ guid }) => !own.has(guid)).map(({ guid }) => guid));
  for (const guid of shared) {
    const list = [
      { operationType: ScreenListOperationType.remove, snList: [sn] },
      { operationType: ScreenListOperationType.add, snList: [] },
    ];
    await needFor(run, 'production-log13', postScreenNormalUpdate({ guid, list }));
  }
  // With no screens of its own, the device gets no delete request. An empty store list also
  // satisfies the wait that follows, so a bare device passes straight through.
  if (own.size > 0) await needFor(run, 'production-log13', postScreenNormalDelete({ guidList: [...own] }));
  await untilRead(run, 'production-log13', [Key.screenList, Key.interfaceList, Key.layerList], () =>
    readDeviceScreenList(sn).every(({ guid }) => !own.has(guid) && !shared.has(guid)),
  );
  run.log('production-cleared-existing-screens');
}

async function createScreen(run: Run, { name: connectorName, alias }: Connector, index: number): Promise<string> {
  const { sn } = run;
  // Read before the request goes out. Taken later, this set could already hold the new screen, and
  // the wait below would never find it.
  const known = new Set(readDeviceScreenList(sn).map(({ guid }) => guid));
  // The name has the serial number, since other devices of the project may be aged too, and no two screens share a
  // name.
  const name = `${sn} ${index}`;
  const answer = createNormalScreen({ snList: [sn], name, type: ScreenType.normal });
  await needFor(run, 'production-log42', answer, { index, name: alias || connectorName });
  // The name alone is not enough to find the new screen, since one known from before could bear it
  // too.
  const made = await untilRead(run, 'production-create-screen-error', [Key.screenList], () =>
    readDeviceScreenList(sn).find((screen) => !known.has(screen.guid) && screen.general.name === name),
  );
  return made.guid;
}

/** Gives every output connector a screen of its own, so that each of them works in the ageing test. */
export async function setUpScreens(run: Run): Promise<DeviceScreenInfo[]> {
  const { sn } = run;
  await clearScreens(run);
  const connectors = readConnectors(sn).filter(
    ({ screenType, isPulledOut }) => screenType === ScreenType.normal && !isPulledOut,
  );
  if (connectors.length === 0) run.fail(formatProductionText({ id: 'production-log27' }));

  const guids: string[] = [];
  // One after the other, so that guids[n] belongs to connectors[n]. Numbers in the names start at
  // 1: the first connector of device A7 gets the screen "A7 1".
  for (const [at, connector] of connectors.entries()) guids.push(await createScreen(run, connector, at + 1));
  run.log('production-screen-created-success');

  const changes = connectors.map(({ interfaceId, size }, at) => {
    // The mosaic is one row by one column, so the connector's full size from 0, 0 serves both as
    // its position and as its crop.
    const frame = { x: 0, y: 0, ...size };
    const mosaic = { splice: { row: 1, column: 1 }, outputs: [{ interfaceId, pos: frame, crop: frame }] };
    return { guid: guids[at] ?? '', mosaicList: [{ sn, mosaic }] };
  });
  await needFor(run, 'production-screen-mosaic-error', putScreenMosaic(changes));
  const readScreens = () => readDeviceScreenList(sn).filter(({ guid }) => guids.includes(guid));
  // Compares counts instead of using every, since a screen absent from the store must count as not
  // ready. With 4 guids and 3 screens read, 3 is not 4 and the wait goes on.
  const areAll = (isRight: (screen: DeviceScreenInfo) => boolean) =>
    readScreens().filter(isRight).length === guids.length;
  await untilRead(run, 'production-log28', [Key.screenList], () => areAll(({ mosaic }) => mosaic.outputs.length > 0));
  run.log('production-screen-mosaic-success');

  for (const { screenId, guid } of readScreens()) {
    const answer = putScreenThumbTiming([{ screenId, thumbTiming: AGEING_TIMING }], { sn, screenGuid: guid });
    // An accepted request can still carry a list of failures, so that list is looked at as well.
    const failures = await needFor(run, 'production-screen-timing-error', answer);
    if (failures?.length) run.fail(formatProductionText({ id: 'production-log14' }));
  }
  const { width, height } = AGEING_TIMING;
  await untilRead(run, 'production-log14', [Key.screenList], () =>
    areAll(({ mosaic }) => mosaic.window.width === width && mosaic.window.height === height),
  );
  run.log('production-screen-timing-success');
  return readScreens();
}
