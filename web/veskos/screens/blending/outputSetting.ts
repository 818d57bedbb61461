import { createSetting } from '../../../kit/form/createSetting';
import type { Edit, Setting } from '../../../kit/form/setting';
import { putScreenMosaicFeather } from '../../api/endpoints/screenOutput';
import { deviceRules, findRefusal, nextSeq } from '../../device/settings/deviceRules';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import type { ScreenType } from '../../foundation/enums/screen';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import type { MosaicOutput } from '../../foundation/types/screen';
import { changeScreenShares } from '../model/changeScreenShares';
import type { ScreenOutput } from '../mosaic/changeOutputs';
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
}

/**
 * Makes the setting for what an output has at its spots. One request serves a screen with all its devices, so a drag that
 * ends when another screen is chosen still reaches its own.
 */
export function outputSetting<Spot extends OutputSpot, Value>({
  read,
  write,
}: OutputSettingRules<Spot, Value>): Setting<Spot, Value> {
  const nameOf = (spot: Spot) => `${spot.guid} ${bottomInterfaceKey(spot)} ${spot.spot}`;

  function draw(edits: readonly Edit<Spot, Value>[]): void {
    // The echoes of all earlier requests are old from now on.
    tagSequence.next(DeviceReportTag.screenFeatherTag);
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
    ...deviceRules<Spot, Value>({ findObstacle: ({ guid }) => findBlendingObstacle(guid) }),
    ...{ read, nameOf, draw },
    receiverOf: ({ guid }) => guid,
    track: (spot) => ({
      key: nameOf(spot),
      find() {
        const share = readDeviceScreenList(spot.sn).find(({ guid }) => guid === spot.guid);
        const output = share?.mosaic.outputs.find(({ interfaceId }) => interfaceId === spot.interfaceId);
        return output && { ...spot, ...output };
      },
    }),
    send: (guid, edits) =>
      findRefusal(
        edits[0]?.thing.sn ?? '',
        putScreenMosaicFeather(buildFeatherBody(guid), nextSeq(DeviceReportTag.screenFeatherTag)),
      ),
  });
}

/** What the screen's outputs have now, on each of its devices. */
export function buildFeatherBody(guid: string) {
  const deviceList =
    useScreenStore.getState().normalScreenList.find((screen) => screen.guid === guid)?.deviceList ?? [];
  const mosaicList = deviceList.map(({ sn }) => {
    const outputs = readDeviceScreenList(sn).find((share) => share.guid === guid)?.mosaic.outputs ?? [];
    return {
      sn,
      mosaic: { outputs: outputs.map(({ interfaceId, feather, area }) => ({ interfaceId, feather, area })) },
    };
  });
  return [{ guid, mosaicList }];
}
