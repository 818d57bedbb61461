// The show that every played show begins with: the two switchers of the first project, and on them whatever a step
// needs to be found at once.
import { KeptFiles } from '../../../simulator/KeptFiles';
import { createSeed } from '../../../simulator/model/createSeed';
import { RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { SourceBackupSwitchMode } from '../../../web/veskos/foundation/enums/interface';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import { LayerSourceType } from '../../../web/veskos/foundation/enums/source';
import { A, B } from '../showBench';

const { input } = LayerSourceType;

export const files = new KeptFiles();
/** The model never writes into a state, so one is enough for all shows. */
export const seed = createSeed('127.0.0', files, {});

for (const sn of Object.keys(seed.devices)) if (![A, B].includes(sn)) delete seed.devices[sn];
for (const { layerList, sourceBackup } of Object.values(seed.devices)) {
  for (const { layerIdObj, border } of layerList) if (layerIdObj.sceneType === RegionFlag.PVW) border.enable = OnOff.on;
  sourceBackup.enable = OnOff.on;
  sourceBackup.backup.push({
    ...{ id: 1, switchMode: SourceBackupSwitchMode.manual, primaryFirst: OnOff.off },
    ...{ primarySourceId: 1, primarySourceType: input, backupSourceId: 2, backupSourceType: input },
    ...{ usingSourceId: 1, usingSourceType: input },
  });
}
