import { RegionFlag } from '../../../../web/veskos/foundation/enums/deviceData';
import { TakeDirection } from '../../../../web/veskos/foundation/enums/presets';
import { OnOff } from '../../../../web/veskos/foundation/enums/screen';
import { A, B, MAIN } from '../../showBench';
import type { MakeCheck } from '../Stage';

/** A switch does not take the cursor along with which the operator picks a colour in the preview. */
export const keepsCursorsOffAir: MakeCheck = ({ report, device }) => ({
  onArrival(name, body) {
    if (!/^POST vexhub.screen.(cut|take|tbar)$/.test(name)) return;
    // MATCH brings the programme into the preview.
    if (JSON.stringify(body).includes(`"direction":${TakeDirection.PGM2PVW}`)) return;
    const layers = [A, B].flatMap((sn) => device(sn).layerList);
    const isShown = layers.some(
      ({ layerIdObj: { sceneType, screenGuid }, cutout }) =>
        screenGuid === MAIN && sceneType === RegionFlag.PVW && cutout?.cursor?.enable === OnOff.on,
    );
    if (isShown) report('the cursor of a colour pick goes on air');
  },
});
