import { DeviceOnlineState } from '../../../../web/veskos/foundation/enums/device';
import { OnOff } from '../../../../web/veskos/foundation/enums/screen';
import { A, B, MAIN } from '../../showBench';
import type { MakeCheck } from '../Stage';

/** A test pattern can be taken off the devices that are there, while another one of the screen is away. */
export const uncoversWhatIsThere: MakeCheck = ({ report, device }) => {
  const isShown = (sn: string) =>
    device(sn).baseInfo.online !== DeviceOnlineState.offline &&
    device(sn).screenList.some(({ guid, testPattern }) => guid === MAIN && testPattern.enable === OnOff.on);
  let isRefused = false;
  return {
    onReply(name, isAccepted) {
      if (name === 'PUT screen/test-pattern') isRefused = !isAccepted;
    },
    onWish(wish, result) {
      if (wish !== 'uncover' || !(result instanceof Promise)) return;
      isRefused = false;
      const covered = [A, B].filter(isShown);
      result.then(
        (value) => {
          if (!value && !isRefused && covered.some(isShown)) report('a test pattern cannot be taken off', { covered });
        },
        () => {},
      );
    },
  };
};
