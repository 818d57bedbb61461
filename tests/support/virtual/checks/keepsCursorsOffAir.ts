import { isEqual } from '../../../../web/common/isEqual';
import { RegionFlag } from '../../../../web/veskos/foundation/enums/deviceData';
import { TakeDirection } from '../../../../web/veskos/foundation/enums/presets';
import type { CutoutSettings } from '../../../../web/veskos/foundation/types/inputPicture';
import { withoutCursor } from '../../../../web/veskos/layers/attributes/keyingFields';
import { A, B, MAIN } from '../../showBench';
import type { MakeCheck } from '../Stage';
import { listSwitchedScreens } from './readLook';

/** Whether the operator picks a colour in such a picture, in which the device shows a cursor then. */
const hasCursor = ({ cutout }: { cutout?: CutoutSettings }) =>
  cutout !== undefined && !isEqual(cutout, withoutCursor(cutout));

/**
 * A switch does not take the cursor along with which the operator picks a colour in the preview, and none is left behind
 * when he has ended. What another console saves meanwhile has the cursor in it.
 */
export const keepsCursorsOffAir: MakeCheck = ({ report, device }) => {
  let isSaved = false;
  const listCursors = () =>
    [A, B].flatMap((sn) => [...device(sn).layerList, ...device(sn).interfaceList].filter(hasCursor));
  return {
    onStep({ by, name }) {
      isSaved ||= by === 'other' && name === 'save' && listCursors().length > 0;
    },
    onArrival(name, body) {
      if (!/^POST vexhub.screen.(cut|take|tbar)$/.test(name) || isSaved) return;
      const text = JSON.stringify(body);
      // MATCH brings the programme into the preview, and the keys may be set to other screens.
      if (text.includes(`"direction":${TakeDirection.PGM2PVW}`) || !listSwitchedScreens(text).includes(MAIN)) return;
      const layers = [A, B].flatMap((sn) => device(sn).layerList);
      const isShown = layers.some(
        (layer) =>
          layer.layerIdObj.screenGuid === MAIN && layer.layerIdObj.sceneType === RegionFlag.PVW && hasCursor(layer),
      );
      if (isShown) report('the cursor of a colour pick goes on air');
    },
    atRest() {
      const left = listCursors();
      if (left.length > 0 && !isSaved) report('the cursor of a colour pick stays', left);
    },
  };
};
