import { isBackground } from '../../../simulator/model/layers/findLayers';
import type { DeviceState, ServiceState } from '../../../simulator/model/state';
import { LayerTypeBit, RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { ScreenType } from '../../../web/veskos/foundation/enums/screen';
import type { LayerRecord } from '../../../web/veskos/foundation/types/layer';
import type { DeviceScreenInfo } from '../../../web/veskos/foundation/types/screen';
import {
  type Facts,
  note,
  sayLayer,
  sayMarks,
  sayOutput,
  sayPreset,
  sayRectangle,
  sayScene,
  sayShare,
  saySource,
} from './facts';

/** Describes what a page on this project must hold, and what it must show wherever it shows the thing at all. */
export function describeDevices(state: ServiceState, projectId: string): { held: Facts; shown: Facts } {
  const devices = Object.values(state.devices).filter(({ baseInfo }) => baseInfo.projectInfo.identify === projectId);
  const held: Facts = {};
  const pictures: Facts = {};
  for (const { baseInfo, screenList, layerList, presetList } of devices) {
    const { sn } = baseInfo;
    for (const screen of screenList) {
      note(held, `screen ${screen.guid} on ${sn}`, sayShare(screen));
      for (const output of screen.mosaic.outputs)
        note(held, `output ${sn}/${output.interfaceId} of ${screen.guid}`, sayOutput(output));
    }
    for (const layer of layerList) {
      note(held, `layer ${sn}/${layer.layerId}`, sayLayer(layer));
      note(pictures, `picture in layer ${sn}/${layer.layerId}`, saySource(layer.source?.general));
    }
    for (const preset of presetList) note(held, `preset ${preset.serial} on ${sn}`, sayPreset(preset, preset));
  }
  return { held, shown: { ...pictures, ...describeScreens(devices), ...describePresets(devices) } };
}

/** Joins what devices say of a screen or preset. Where they disagree, nothing that the page shows can be right. */
const sayAll = (facts: string[]) => [...new Set(facts)].join(' OR ');

function describeScreens(devices: DeviceState[]): Facts {
  const shown: Facts = {};
  const all = devices.flatMap((device) => device.screenList.map((screen) => ({ device, screen })));
  for (const guid of new Set(all.map(({ screen }) => screen.guid))) {
    const shares = all.filter(({ screen }) => screen.guid === guid);
    const name = sayAll(shares.map(({ screen }) => screen.general.name));
    const marks = sayAll(shares.map(({ screen }) => sayMarks({ FRZ: screen.freeze, FTB: screen.ftb.enable })));
    const isSeen = shares.some(isSeenByAudience);
    const rowMarks = sayAll(
      shares.map(({ screen }) => sayMarks({ FRZ: screen.freeze, FTB: screen.ftb.enable, PGM: isSeen })),
    );
    shown[`row of screen ${guid}`] = `"${name}" ${rowMarks}`;
    shown[`listed screen ${guid}`] = `"${name}" ${rowMarks}`;

    for (const region of [RegionFlag.PGM, RegionFlag.PVW]) {
      const window = `${sayScene(region)} of ${guid}`;
      shown[`frame around ${window}`] = `"${name}" ${region === RegionFlag.PGM ? marks : '[]'}`;
      shown[`canvas ${window}`] = shares
        .flatMap(({ device, screen }) =>
          device.layerList
            .filter(
              ({ enable, layerIdObj: id }) =>
                enable &&
                id.attachScreenId === screen.screenId &&
                id.sceneType === region &&
                // A cut layer is only seen through its fill layer.
                id.type !== LayerTypeBit.cut,
            )
            .toSorted((a, b) => Number(isBackground(b)) - Number(isBackground(a)) || a.zorder - b.zorder)
            .map((layer) => ({ sn: device.baseInfo.sn, layer })),
        )
        .toSorted((a, b) => a.sn.localeCompare(b.sn))
        .map(({ sn, layer }) => `${sn}/${layer.layerId} ${sayRectangle(layer.window)}`)
        .join('; ');
    }
  }
  return shown;
}

/** Whether the audience sees changes. A frozen screen keeps its picture, whatever its layers are now. */
function isSeenByAudience({ device, screen }: { device: DeviceState; screen: DeviceScreenInfo }): boolean {
  const { type, screenIdObj, ftb, freeze, mosaic, screenId } = screen;
  if (ftb.enable || screenIdObj.type === ScreenType.MVR) return false;
  if (type !== ScreenType.LED && mosaic.outputs.length === 0) return false;
  const isOnAir = ({ enable, layerIdObj: id }: LayerRecord) =>
    enable && id.attachScreenId === screenId && id.sceneType === RegionFlag.PGM;
  return Boolean(freeze) || device.layerList.some(isOnAir);
}

function describePresets(devices: DeviceState[]): Facts {
  const shown: Facts = {};
  const all = devices.flatMap((device) => device.presetList.map((preset) => ({ device, preset })));
  for (const serial of new Set(all.map(({ preset }) => preset.serial))) {
    const shares = all.filter(({ preset }) => preset.serial === serial);
    const loadable = shares.filter(({ device, preset }) =>
      preset.screens.some(({ screenId }) => device.screenList.some((screen) => screen.screenId === screenId)),
    );
    const isIn = (region: RegionFlag) =>
      loadable.length > 0 && loadable.every(({ preset }) => preset.currentRegion & region);
    const marks = sayMarks({ PVW: isIn(RegionFlag.PVW), PGM: isIn(RegionFlag.PGM) });
    shown[`card of preset ${serial}`] = `"${sayAll(shares.map(({ preset }) => preset.name))}" ${marks}`;
  }
  return shown;
}
