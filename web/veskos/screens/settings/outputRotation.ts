import type { Change, Setting } from '../../../kit/form/setting';
import { toast } from '../../../kit/toast/toast';
import { getConnectRotateLimit } from '../../device/capabilities/rotateLimit';
import { describeDevice, section } from '../../device/settings/section';
import { findInterface } from '../../device/timing/connectorLabel';
import { OnOff } from '../../foundation/enums/screen';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { rotateOutput } from '../blending/rotateOutputs';
import { findSelectedOutput } from '../editor/outputSelection';
import { changeOutputs, type ScreenOutput } from '../mosaic/changeOutputs';
import { useScreenStore } from '../stores/screenStore';
import { isScreenTestPatternOn } from '../testPattern/testPatternTypes';

type Rotation = NonNullable<ScreenOutput['rotate']>;

const ANGLES = [0, 90, 180, 270];
const UNTURNED: Rotation = { enable: OnOff.off, angle: 0 };

const read = ({ rotate = UNTURNED }: ScreenOutput): Rotation => rotate;

/** The outputs whose picture is too large to be turned by their device. */
export const getRotationBlockedOutputs = (outputs: readonly ScreenOutput[]): ScreenOutput[] =>
  outputs.filter(({ sn, interfaceId }) => {
    const { limit } = getConnectRotateLimit([sn]);
    const timing = findInterface(sn, interfaceId)?.presetThumbTiming;
    return limit !== null && timing !== undefined && (timing.width > limit.hLimit || timing.height > limit.vLimit);
  });

/** Turns outputs of the current screen. Those that are switched off keep their angle. True when the devices have it. */
async function rotateOutputs(selected: readonly ScreenOutput[], change: Change<ScreenOutput, Rotation>) {
  const outputs = selected.flatMap((output) => findSelectedOutput(output) ?? []);
  const wishes = outputs.flatMap((output) => {
    const rotate = change(read(output), output);
    const isMeant = rotate.enable || read(output).enable;
    return output.rotate && isMeant ? { output, rotate } : [];
  });
  const beginning = wishes.filter(({ output, rotate }) => rotate.enable && !read(output).enable);
  const blocked = getRotationBlockedOutputs(beginning.map(({ output }) => output));
  if (blocked.length > 0) toast.warning(formatMessage({ id: 'screen-output-rotate-errMsg' }));
  const angles = new Map(
    wishes.flatMap(({ output, rotate }) =>
      blocked.includes(output) ? [] : [[bottomInterfaceKey(output), rotate] as const],
    ),
  );
  if (angles.size === 0) return blocked.length === 0;
  const turn = (output: ScreenOutput) => {
    const rotate = angles.get(bottomInterfaceKey(output));
    return rotate ? rotateOutput(output, rotate) : output;
  };
  const { selectedId } = useScreenStore.getState();
  return (await changeOutputs(selectedId, (newest) => newest.map(turn), { cause: 'rotation' })) && blocked.length === 0;
}

const setting: Setting<ScreenOutput, Rotation> = {
  read,
  nameOf: bottomInterfaceKey,
  findObstacle(): MessageId | undefined {
    const { currentScreen, screenLock } = useScreenStore.getState();
    if (screenLock) return 'page.screen.screenLocked';
    return currentScreen && isScreenTestPatternOn(currentScreen) ? 'device-testPattern-screen-msg' : undefined;
  },
  set: rotateOutputs,
  // A gesture of a switch or button ends at once, so each move is sent by itself.
  begin(outputs) {
    let answer = Promise.resolve(true);
    return {
      move(change) {
        answer = rotateOutputs(outputs, change);
        return true;
      },
      end: () => answer,
      cancel() {},
    };
  },
};

/** How the selected outputs hang on the wall. */
export const outputRotationSection = section({
  titleId: 'screen-attribute-interface-rotate',
  setting,
  feature: (output) => describeDevice(output, 'ConnectRotate'),
  switchPath: 'enable',
  fields: [
    {
      kind: 'buttons',
      path: 'angle',
      labelId: 'screen-attribute-interface-angle',
      options: () => ANGLES.map((value) => ({ value, labelId: `rotate-${value}` as MessageId })),
    },
  ],
});
