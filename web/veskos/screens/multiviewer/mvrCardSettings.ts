import { toast } from '../../../kit/toast/toast';
import { changeOrTell } from '../../api/changes/changeOrTell';
import { tellRefusal } from '../../api/changes/tellRefusal';
import { isSuccess } from '../../api/client/serviceReply';
import { postNodeMvrMode, putNodeMvrCard } from '../../api/endpoints/nodeCards';
import { fetchScreenDetail } from '../../api/endpoints/screens';
import { lasting } from '../../api/stores/terms';
import { changeUntilShown } from '../../device/core/confirmOnDevices';
import { holdRereadsUntil } from '../../device/reread/drawnAhead';
import { findInterface } from '../../device/timing/connectorLabel';
import { formatRate } from '../../device/timing/mvrResolutions';
import { FRAME_RATE_SCALE, type ResolutionEntry } from '../../device/timing/resolutions';
import { ScreenType } from '../../foundation/enums/screen';
import { TimingSelect } from '../../foundation/enums/timing';
import { formatMessage } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceSubcardList } from '../../foundation/stores/readDeviceSections';
import type { ThumbTiming, Timing } from '../../foundation/types/timing';
import { useScreenStore } from '../stores/screenStore';
import { applyScreenTiming } from '../timing/applyScreenTiming';

/** What the operator chooses for the card of a multiviewer. */
export interface MvrCardChoice {
  /** The key of a resolution. */
  resolution: string;
  /** The frame rate, as `formatRate` gives it. */
  rate: string;
  mode: number;
  /**
   * How the windows treat a source of another shape. The device calls it the aspect ratio of the card. It is missing
   * until the card has told it.
   */
  layerAction: number | undefined;
}

interface MvrCardTarget {
  sn: string;
  slotId: number;
  modelId: number;
  entries: readonly ResolutionEntry[];
  timing: Timing;
}

export const toRate = ({ frame }: Pick<ThumbTiming, 'frame'>) => formatRate(Math.round(frame * FRAME_RATE_SCALE));

/**
 * Sends what has changed: the card's own settings first, and then the timing of its screens. True when all was taken.
 */
export async function applyMvrCardChoice(
  target: MvrCardTarget,
  before: MvrCardChoice,
  choice: MvrCardChoice,
): Promise<boolean> {
  const { sn, slotId, modelId } = target;
  const { mode, layerAction } = choice;
  if (mode !== before.mode) {
    const send = (device: { sn: string }) => postNodeMvrMode({ slotId, modelId, mode }, device);
    const isShown = () =>
      readDeviceSubcardList(sn).every(
        (card) => card.slotId !== slotId || card.modelId !== modelId || card.mode === mode,
      );
    if (!(await changeUntilShown(sn, DeviceStoreKey.subcardList, send, isShown))) return false;
  }
  if (layerAction !== undefined && layerAction !== before.layerAction) {
    const answer = changeOrTell(sn, () => putNodeMvrCard({ slotId, modelId, aspectRatio: layerAction }, { sn }));
    holdRereadsUntil([sn], answer);
    if (!(await answer)) return false;
  }
  if (choice.resolution === before.resolution && choice.rate === before.rate) return true;
  const isSame = lasting(sn);
  const screens = await fetchScreenDetail({ screenType: ScreenType.MVR }, { sn });
  if (!isSuccess(screens)) {
    tellRefusal(sn, screens);
    return false;
  }
  return refreshMvrScreens(target, choice, screens.data?.list ?? [], isSame);
}

/** Gives the multiviewers that a card sends the timing that was chosen for it. Those of another card keep theirs. */
async function refreshMvrScreens(
  { sn, slotId, entries, timing }: MvrCardTarget,
  { resolution, rate }: MvrCardChoice,
  pairs: readonly { guid: string; screenId: number }[],
  isSame: () => boolean,
): Promise<boolean> {
  const entry = entries.find(({ key }) => key === resolution);
  const hundredths = entry?.refreshList.find((one) => formatRate(one) === rate);
  if (!entry || hundredths === undefined) return false;
  const { width, height, interlaced, standardType } = entry;
  const thumbTiming = { width, height, interlaced, standardType, frame: hundredths / FRAME_RATE_SCALE };
  const { allScreen } = useScreenStore.getState();
  const isOnCard = (output: { sn: string; interfaceId: number }) =>
    output.sn === sn && findInterface(sn, output.interfaceId)?.slotId === slotId;
  const screens = allScreen.filter(
    ({ guid, mosaic }) => mosaic.outputs.some(isOnCard) && pairs.some((pair) => pair.guid === guid),
  );
  if (screens.length === 0) {
    toast.warning(formatMessage({ id: 'operating-no-screens' }));
    return false;
  }
  const answers = [];
  for (const screen of screens) {
    if (!isSame()) return false;
    answers.push(
      await applyScreenTiming(screen, { select: TimingSelect.presetThumbTiming, resolution, thumbTiming, timing }),
    );
  }
  return answers.every(Boolean);
}
