import { createSetting } from '../../../kit/form/createSetting';
import type { Edit, Setting } from '../../../kit/form/setting';
import { putScreenMosaicFeather } from '../../api/endpoints/screenOutput';
import { numberRequest } from '../../device/reports/reportBus';
import { askDevices, deviceRules, findRefusal, trackOn } from '../../device/settings/deviceRules';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import type { ScreenType } from '../../foundation/enums/screen';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import type { MosaicOutput } from '../../foundation/types/screen';
import { changeScreenShares } from '../model/changeScreenShares';
import type { OutputChange, Outputs, ScreenOutput } from '../mosaic/changeOutputs';
import { untilLaidOut } from '../mosaic/runScreenMosaicTask';
import { useScreenStore } from '../stores/screenStore';
import { findBlendingObstacle } from './blendingObstacles';

/** One spot of an output, such as a side of it or one of its areas. */
export interface OutputSpot extends ScreenOutput {
  guid: string;
  screenType: ScreenType;
  /** Tells the spots of one output apart. */
  spot: string;
}

interface OutputSettingRules<Spot, Value> {
  read(spot: Spot): Value;
  write(spot: Spot, value: Value): Pick<MosaicOutput, 'feather' | 'area'>;
  /** Brings what the other spots have in line with the change, before the devices get it all. */
  settle?(outputs: Outputs, spot: Spot): Outputs;
}

/**
 * Makes the setting for what an output has at its spots. One request serves a screen with all its devices, so a drag
 * that ends when another screen is chosen still reaches its own.
 */
export function outputSetting<Spot extends OutputSpot, Value>({
  read,
  write,
  settle = (outputs) => outputs,
}: OutputSettingRules<Spot, Value>): Setting<Spot, Value> {
  const nameOf = (spot: Spot) => `${spot.guid} ${bottomInterfaceKey(spot)} ${spot.spot}`;

  function draw(edits: readonly Edit<Spot, Value>[]): void {
    for (const { thing, value } of edits) {
      const redraw = (output: MosaicOutput) =>
        output.interfaceId === thing.interfaceId ? { ...output, ...write({ ...thing, ...output }, value) } : output;
      changeScreenShares(thing.sn, (share) =>
        share.guid === thing.guid
          ? { ...share, mosaic: { ...share.mosaic, outputs: share.mosaic.outputs.map(redraw) } }
          : share,
      );
    }
  }

  return createSetting({
    ...deviceRules<Spot, Value>({ findObstacle: ({ guid }) => findBlendingObstacle(guid) }, DeviceStoreKey.screenList),
    read,
    nameOf,
    draw,
    askUnseen: (guid) => askDevices(listDevices(guid), [DeviceStoreKey.screenList]),
    receiverOf: ({ guid }) => guid,
    track: (spot) =>
      trackOn(spot.sn, {
        key: nameOf(spot),
        find() {
          const share = readDeviceScreenList(spot.sn).find(({ guid }) => guid === spot.guid);
          const output = share?.mosaic.outputs.find(({ interfaceId }) => interfaceId === spot.interfaceId);
          return output && { ...spot, ...output };
        },
      }),
    async check(guid, edits) {
      // A layout has the feathers and areas too, as they were when it was made. It must not come last, and what it has
      // brought back on the page is drawn anew.
      if (await untilLaidOut(guid)) draw(edits);
      return true;
    },
    send(guid, edits, repetition) {
      const spot = edits[0]?.thing;
      // The request names all outputs. Others may have changed some of them before it is repeated.
      const build = () => buildFeatherBody(guid, (outputs) => (spot ? settle(outputs, spot) : outputs));
      const seq = numberRequest(DeviceReportTag.screenFeatherTag, () => draw(edits));
      return findRefusal(spot?.sn ?? '', () => putScreenMosaicFeather(build(), { seq }), repetition);
    },
  });
}

const listDevices = (guid: string) =>
  useScreenStore.getState().normalScreenList.find((screen) => screen.guid === guid)?.deviceList ?? [];

/** Gives what the screen's outputs have now, on each of its devices, as the body of a request. */
function buildFeatherBody(guid: string, settle: OutputChange) {
  const deviceList = listDevices(guid);
  const outputs = settle(
    deviceList.flatMap(({ sn }) => {
      const share = readDeviceScreenList(sn).find((one) => one.guid === guid);
      return share?.mosaic.outputs.map((output) => ({ ...output, sn })) ?? [];
    }),
  );
  const mosaicList = deviceList.map(({ sn }) => {
    const own = outputs.filter((output) => output.sn === sn);
    return { sn, mosaic: { outputs: own.map(({ interfaceId, feather, area }) => ({ interfaceId, feather, area })) } };
  });
  return [{ guid, mosaicList }];
}
