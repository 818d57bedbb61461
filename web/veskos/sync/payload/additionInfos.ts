import { AdditionInfoSign } from '../../foundation/enums/businessSnapshot';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { TakeDirection } from '../../foundation/enums/presets';
import type { OnOff } from '../../foundation/enums/screen';
import { LayerSourceTabLabel } from '../../foundation/enums/source';
import type { AdditionInfo, PanelDeviceRecord } from '../../foundation/types/businessSnapshot';
import type { SwitchEffect } from '../../foundation/types/preset';

/** Tells the device to use the effect that the request names, and not the one that it has stored. */
const EFFECT_BY_PROTOCOL = 0;

/** The type of the key area that shows the sources of a tab. */
export const AREA_OF_SOURCE_TAB: Partial<Record<LayerSourceTabLabel, CommandCategory>> = {
  [LayerSourceTabLabel.InputSource]: CommandCategory.input,
  [LayerSourceTabLabel.Screen]: CommandCategory.screenPgm,
  [LayerSourceTabLabel.Gallery]: CommandCategory.galleryBkg,
  [LayerSourceTabLabel.Bkg]: CommandCategory.bkg,
  [LayerSourceTabLabel.LogoPicture]: CommandCategory.logo,
};

/** What the desk sends along when it takes or cuts by itself. */
export interface TakeCutEffect {
  direction: TakeDirection;
  effectSelect: number;
  switchEffect: SwitchEffect;
  swapEnable: OnOff;
}

interface AdditionFacts {
  /** Absent while no project is open. */
  project?: { id: string; takeCutEffect: TakeCutEffect; loadToPgm: OnOff };
  signalType: LayerSourceTabLabel;
  device?: Pick<PanelDeviceRecord, 'sn' | 'name' | 'ip'>;
}

export const getTakeCutEffect = (switchEffect: SwitchEffect, swapEnable: OnOff): TakeCutEffect => ({
  direction: TakeDirection.PVW2PGM,
  effectSelect: EFFECT_BY_PROTOCOL,
  switchEffect,
  swapEnable,
});

export function toAdditionInfos({ project, signalType, device }: AdditionFacts): AdditionInfo[] {
  const contents: [AdditionInfoSign, string | undefined][] = [
    [AdditionInfoSign.projectId, project?.id],
    [AdditionInfoSign.takeCutEffect, project && JSON.stringify(project.takeCutEffect)],
    [AdditionInfoSign.sceneInfo, project && JSON.stringify({ loadToPgm: project.loadToPgm })],
    [AdditionInfoSign.signalType, String(AREA_OF_SOURCE_TAB[signalType] ?? CommandCategory.input)],
    [AdditionInfoSign.devicieIp, device?.ip],
    [AdditionInfoSign.deviceName, device?.name],
    [AdditionInfoSign.deviceSn, device?.sn],
  ];
  return contents.flatMap(([infoSign, content]) => (content === undefined ? [] : { infoSign, content }));
}
