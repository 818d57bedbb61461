// The reports about the outputs of a screen and its settings.

import { oneOrMany, readBody } from '../../device/reports/readReport';
import { isOwnReport, type ReportHandlers } from '../../device/reports/reportBus';
import { EditTargetKind } from '../../foundation/enums/deviceData';
import { LayerTemplateType } from '../../foundation/enums/layer';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { EdgeFusionMode, OnOff } from '../../foundation/enums/screen';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import type { MosaicOutput, DeviceScreenInfo as Share } from '../../foundation/types/screen';
import type { ScreenBrightness } from '../../foundation/types/screenOutput';
import { rereadScreens } from '../model/loadScreens';
import { resetLayerAspectRatios } from './resetLayerAspectRatios';
import { copyFields, type EntryReport, entriesOf, namesShare, patchShares } from './screenEntries';
import { WITH_MOSAIC } from './shareSchema';

/** A report about a screen's blending, which may also tell its name. */
type Named<Fields> = Fields & { general?: { name?: string } };
const nameOf = ({ general }: Named<unknown>) =>
  general?.name && { name: general.name, general: { name: general.name } };

type Blending = { outputs?: Partial<MosaicOutput>[] };

/** Writes new outputs. An empty screen gets its type with its first one. */
const writeMosaic = patchShares(({ mosaic, screenIdObj }: Partial<Share>) => ({
  mosaic,
  screenIdObj,
  type: screenIdObj?.type,
}));

export const settingHandlers: ReportHandlers = {
  [Tag.screenMosaicTag](report: Parameters<typeof writeMosaic>[0]) {
    if (readBody(oneOrMany(WITH_MOSAIC), report)) writeMosaic(report);
    else void rereadScreens(report.protocolHeader.sn);
  },
  [Tag.screenFeatherTag]: patchShares(toBlendedMosaic),
  // These two always speak of the whole blending. What they leave out is off, or the basic mode.
  [Tag.screenEdgeFusionModeTag]: patchShares(
    ({ enable = OnOff.off, mode = EdgeFusionMode.basic, ...rest }: Named<Partial<Share['edgeFusion']>>) => ({
      edgeFusion: { enable, mode },
      ...nameOf(rest),
    }),
  ),
  [Tag.screenEdgeFusionFlagTag]: patchShares(
    ({ enable = OnOff.off, color, ...rest }: Named<Partial<Share['edgeFusionFlag']>>) => ({
      edgeFusionFlag: { enable, color },
      ...nameOf(rest),
    }),
  ),
  [Tag.screenEdgeTag]: copyFields('edge'),
  [Tag.screenPhysicalSizeTag]: applyPhysicalSizeReport,
  [Tag.screenThumbTimingTag]: copyFields('thumbTiming', 'timing', 'timingSelect'),
  [Tag.screenImageQualityTag]: copyFields('imageQuality'),
  [Tag.screenTestPatternTag]: copyFields('testPattern'),
  [Tag.screenColorTag]: copyFields('colorSpace', 'colorDepth', 'colorGamut', 'dynamicRange', 'hdr'),
  [Tag.screenHdcpTag]: copyFields('hdcp'),
  // This one tells all values of the 3D picture. What it leaves out is off or zero.
  [Tag.screenThreeDTag]: patchShares((entry: Partial<Share['threeD']>) => {
    const { threeDEnable = OnOff.off, thirdEmitterEnable = OnOff.off, eyePriority = 0, sourceFormat = 0 } = entry;
    const { emitterDelay = 0, rightEyeOffset = 0 } = entry;
    return { threeD: { threeDEnable, emitterDelay, eyePriority, rightEyeOffset, sourceFormat, thirdEmitterEnable } };
  }),
  // The templates of the device itself have the type 0, which may be missing.
  [Tag.screenTemplateTag]: patchShares(
    ({ templateId = 0, templateType = LayerTemplateType.DEFAULT }: { templateId?: number; templateType?: number }) => ({
      template: { id: templateId, type: templateType, moduleType: EditTargetKind.LAYER },
    }),
  ),
  [Tag.screenAudioTag]: copyFields('audio'),
  [Tag.screenAudioEnableTag]: patchShares(({ audio }: { audio?: { audioEnable?: OnOff } }) => ({
    audioEnable: audio?.audioEnable ?? OnOff.off,
  })),
  // Of a dark screen only the scale may be told.
  [Tag.screenBrightnessTag]: patchShares(({ ratio = 0, ratioScale, nit = 0 }: Partial<ScreenBrightness>) => ({
    adjustment: { brightness: { ratio, ratioScale, nit } },
  })),
};

function toBlendedMosaic({ outputs: reported = [] }: Blending, { mosaic }: Share) {
  const outputs = mosaic.outputs.map((output) => {
    const entry = reported.find(({ interfaceId }) => interfaceId === output.interfaceId);
    return { ...output, feather: entry?.feather ?? output.feather, area: entry?.area ?? output.area };
  });
  return { mosaic: { outputs } };
}

function applyPhysicalSizeReport(report: EntryReport<Partial<Pick<Share, 'physicalSize'>>>): void {
  const { sn, seq } = report.protocolHeader;
  copyFields('physicalSize')(report);
  // A late report must not undo the ratio that a layer has got since.
  if (isOwnReport(report.protocolHeader) && tagSequence.isStale(Tag.layerAspectRatioTag, seq)) return;
  const switchedOff = entriesOf(report).filter(({ physicalSize }) => physicalSize?.enable === OnOff.off);
  for (const share of readDeviceScreenList(sn)) {
    const isOff = share.physicalSize?.enable !== OnOff.on;
    if (isOff && switchedOff.some((entry) => namesShare(entry, share))) void resetLayerAspectRatios(share.guid, sn);
  }
}
