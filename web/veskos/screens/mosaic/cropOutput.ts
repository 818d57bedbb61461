import type { Rectangle } from '../../../common/geometry/shapes';
import { toast } from '../../../kit/toast/toast';
import { findRefuser, tellRefusal } from '../../api/changes/tellRefusal';
import { isSuccess } from '../../api/client/serviceReply';
import { postSystemAuxiliaryAssessScreenCropMosaic } from '../../api/endpoints/system';
import { lastingOn } from '../../api/stores/terms';
import { parseResourceAssessReply } from '../../device/resources/resourceVerdict';
import { withCrop } from '../../device/screenRules/feathers';
import { LayerResourceState } from '../../foundation/enums/source';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import { formatMessage } from '../../foundation/messages/lookup';
import { getLayerResourceMessageKey } from '../../foundation/tables/resourceMessages';
import { changeOutputs, isAmong, type OutputChange, type ScreenOutput } from './changeOutputs';
import { findEditableScreen } from './findEditObstacle';
import { toMosaicChange } from './runScreenMosaicTask';

export interface OutputCrop {
  guid: string;
  output: ScreenOutput;
  crop: Rectangle;
}

export const toCropChange = ({ output, crop }: Omit<OutputCrop, 'guid'>): OutputChange => {
  const isMeant = isAmong([bottomInterfaceKey(output)]);
  return (outputs) => outputs.map((old) => (isMeant(old) ? withCrop(old, crop) : old));
};

/** Has an output show only this part of its frame, if the devices have the resources for it. True when they took it. */
export async function cropOutput({ guid, ...wish }: OutputCrop): Promise<boolean> {
  const screen = findEditableScreen(guid);
  if (!screen) return false;
  const isOpen = lastingOn(screen.snList);
  const change = toCropChange(wish);
  const reply = await postSystemAuxiliaryAssessScreenCropMosaic([
    toMosaicChange({ guid, outputList: change(screen.mosaic.outputs) }),
  ]);
  // In the next project the same guid may mean another screen.
  if (!isOpen()) return false;
  if (!isSuccess(reply)) {
    tellRefusal(findRefuser(screen.snList), reply);
    return false;
  }
  const { resourceStatus } = parseResourceAssessReply(reply);
  if (resourceStatus !== LayerResourceState.notOver) {
    toast.warning(formatMessage({ id: getLayerResourceMessageKey(resourceStatus) }));
    return false;
  }
  return changeOutputs(guid, change);
}
