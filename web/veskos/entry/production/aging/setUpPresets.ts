import { putLayersSource } from '../../../api/endpoints/layers';
import { postPresetCreate } from '../../../api/endpoints/presets';
import { putGlobalSwitchEffect } from '../../../api/endpoints/screenCommands';
import { isLoadable } from '../../../device/presets/presetList';
import { loadsToPreview } from '../../../device/presets/presetRequests';
import { RegionFlag } from '../../../foundation/enums/deviceData';
import { PresetLoadType, SwitchEffectType } from '../../../foundation/enums/presets';
import { DeviceStoreKey as Key } from '../../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo, readDeviceSnapshot } from '../../../foundation/stores/readDeviceSections';
import type { SourceReference } from '../../../foundation/types/layer';
import type { PresetRecord } from '../../../foundation/types/preset';
import type { DeviceScreenInfo } from '../../../foundation/types/screen';
import { getPresetListCache, presetsAtom } from '../../../scenes/list/presets';
import { buildPresetCreateData } from '../../../scenes/save/presetCreateParams';
import type { TestRun } from '../runner/productionTest';
import { needFor, untilRead } from './ageingRequests';
import { AGEING_INPUT_CARDS } from './checkAgeingCards';
import { listLayersIn } from './setUpLayers';

const EFFECT = { type: SwitchEffectType.FADE, time: 500 };

/** Names a preset of the set-up. The name is the same in every language, as a set-up must be found again. */
const nameOf = (number: number) => `AGING ${number}`;

/** The presets with which a device is aged, in their order. Incomplete until it has been set up. */
export const listAgeingPresets = (presets: readonly PresetRecord[]): PresetRecord[] =>
  Array.from({ length: AGEING_INPUT_CARDS }, (_, at) => nameOf(at + 1)).flatMap(
    (name) => presets.find((preset) => preset.name === name && isLoadable(preset)) ?? [],
  );

export const isSetUp = (presets: readonly PresetRecord[]) => listAgeingPresets(presets).length === AGEING_INPUT_CARDS;

/** Gives all layers of a region this source. */
export const showSource = (sn: string, region: RegionFlag, { sourceId, sourceType }: SourceReference) =>
  putLayersSource(
    listLayersIn(sn, region).map(({ layerId }) => ({ layerId, sn, source: { general: { sourceId, sourceType } } })),
    { sn },
  );

/** Saves a preset for each of these sources. The presets of an earlier set-up are overwritten. */
export async function setUpPresets(
  run: TestRun<never>,
  screens: readonly DeviceScreenInfo[],
  sources: readonly SourceReference[],
): Promise<void> {
  const { sn } = run;
  run.log('production-log25');
  await needFor(run, 'production-log26', putGlobalSwitchEffect(EFFECT, { sn }));
  const region = loadsToPreview(readDeviceBaseInfo(sn)) ? RegionFlag.PVW : RegionFlag.PGM;
  // Presets with the same serial belong together over all devices of the project.
  const used = Math.max(
    0,
    ...presetsAtom.get().map(({ serial }) => serial),
    ...getPresetListCache(sn).map(({ serial }) => serial),
  );
  for (const [at, source] of sources.entries()) {
    await needFor(run, 'production-log18', showSource(sn, region, source));
    await untilRead(run, 'production-log18', [Key.layerList], () =>
      listLayersIn(sn, region).every((layer) => layer.source.general.sourceId === source.sourceId),
    );
    const name = nameOf(at + 1);
    const serial = getPresetListCache(sn).find((preset) => preset.name === name)?.serial ?? used + at + 1;
    const form = {
      name,
      screens: screens.map(({ guid }) => guid),
      sourceRegion: region,
      loadType: PresetLoadType.absolute,
      omittedLayers: [],
      effectValue: ['effect', 'time'],
      omittedParams: [],
    } as const;
    const data = buildPresetCreateData(serial, form, readDeviceSnapshot(sn), EFFECT);
    await needFor(run, 'production-log15', postPresetCreate([{ sn, data }]));
  }
  await untilRead(run, 'production-log15', [Key.presetList], () => isSetUp(getPresetListCache(sn)));
}
