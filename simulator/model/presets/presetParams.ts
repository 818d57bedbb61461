import type { PresetParam } from '../../../web/veskos/foundation/enums/presetParams';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { InterfaceRecord } from '../../../web/veskos/foundation/types/interface';
import type { PresetDetail } from '../../../web/veskos/foundation/types/preset';
import type { DeviceScreenInfo } from '../../../web/veskos/foundation/types/screen';
import { readDocuments } from '../../featureDescriptions';
import { findScreen } from '../screens/lookups';
import { reportScreens } from '../screens/screenRecords';
import type { DeviceState } from '../state';
import { type Step, snapshot } from '../transact';

/** A preset with the settings that it holds besides its layers. The console never gets to see those. */
export interface StoredPreset extends PresetDetail {
  settings?: {
    screens: Pick<DeviceScreenInfo, 'screenId' | 'imageQuality'>[];
    inputs: Pick<InterfaceRecord, 'interfaceId' | 'imageQuality' | 'cutout'>[];
  };
}

/** What a preset can hold, as the description says, so that the device does what the console offers. */
export const PRESET_PARAMS: readonly PresetParam[] = [
  ...(readDocuments('largeProcessor')['device/preset_param.xml'] ?? '').matchAll(/value="(.+?)" description="(.+?)"/g),
].map(([, value = '', description = '']) => ({ value, description }));

/** Whether a preset holds a setting. Nothing but layers is saved unless it is asked for. */
const holds = (params: readonly unknown[], description: string) =>
  PRESET_PARAMS.some((param) => param.description === description && params.includes(param.value));

export function saveSettings(
  { screenList, interfaceList }: Pick<DeviceState, 'screenList' | 'interfaceList'>,
  { params = [], screens, interfaces = [] }: { params?: unknown[]; screens: { guid: string }[]; interfaces?: number[] },
): StoredPreset['settings'] {
  const chosenScreens = holds(params, 'preset-param-screen-img')
    ? screenList.filter(({ guid }) => screens.some((screen) => screen.guid === guid))
    : [];
  const inputs = interfaceList.filter(({ interfaceId }) => interfaces.includes(interfaceId));
  return snapshot({
    screens: chosenScreens.map(({ screenId, imageQuality }) => ({ screenId, imageQuality })),
    inputs: inputs.map(({ interfaceId, imageQuality, cutout }) => ({
      interfaceId,
      ...(holds(params, 'preset-param-input-quality') && { imageQuality }),
      ...(holds(params, 'preset-param-input-cutout') && { cutout }),
    })),
  });
}

export function restoreSettings(step: Step, device: DeviceState, { settings }: StoredPreset): void {
  const screens = (settings?.screens ?? []).flatMap(({ screenId, imageQuality }) => {
    const screen = findScreen(device, screenId);
    return screen ? Object.assign(screen, { imageQuality }) : [];
  });
  reportScreens(step, device, DeviceReportTag.screenImageQualityTag, screens, ({ imageQuality }) => ({ imageQuality }));

  for (const [field, tag] of [
    ['imageQuality', DeviceReportTag.interfaceColorAdjustTag],
    ['cutout', DeviceReportTag.interfaceCutoutTag],
  ] as const) {
    const entries = (settings?.inputs ?? []).flatMap((saved) => {
      const input = device.interfaceList.find(({ interfaceId }) => interfaceId === saved.interfaceId);
      if (!input || !saved[field]) return [];
      Object.assign(input, { [field]: saved[field] });
      return { interfaceId: input.interfaceId, [field]: saved[field] };
    });
    if (entries.length > 0) step.report(device, tag, entries);
  }
}
