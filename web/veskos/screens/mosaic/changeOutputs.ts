import { isEqual } from '../../../common/isEqual';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { MosaicOutput } from '../../foundation/types/screen';
import { describeLoss } from '../air/describeLoss';
import type { MosaicDraft } from '../stores/screenStore';
import { type ChangeCause, changeWithBlending, touchesBasicBlending } from './changeWithBlending';
import { findEditableScreen } from './findEditObstacle';
import { askAboutOutputs } from './outputQuestion';
import { runScreenMosaicTask } from './runScreenMosaicTask';

export type ScreenOutput = OnDevice<MosaicOutput>;
export type Outputs = readonly ScreenOutput[];
/**
 * A change to the outputs of a screen. It is given the outputs as they are when it is made, so that it keeps what
 * another console has done meanwhile.
 */
export type OutputChange = (outputs: Outputs) => Outputs;

export const isAmong = (keys: readonly string[]) => (output: ScreenOutput) => keys.includes(bottomInterfaceKey(output));

interface ChangeOptions {
  template?: MosaicDraft['template'];
  /** The cause of the change, unless that is a new layout. */
  cause?: ChangeCause;
}

/** Changes the outputs of a screen. True when the devices have the outcome. If not, the operator has been told why. */
export const changeOutputs = async (guid: string, change: OutputChange, options: ChangeOptions = {}) =>
  Boolean(await applyChange({ guid, change, ...options }, options.cause === 'overlap'));

async function applyChange(
  wish: { guid: string; change: OutputChange } & ChangeOptions,
  isBlendingSettled: boolean,
): Promise<boolean | undefined> {
  const { guid, change, template, cause } = wish;
  const screen = findEditableScreen(guid);
  if (!screen) return false;
  const outputList = change(screen.mosaic.outputs);
  if (!template && isEqual(outputList, screen.mosaic.outputs)) return true;
  const task = { guid, outputList, ...(template && { template }) };
  if (isBlendingSettled || !touchesBasicBlending([task])) return runScreenMosaicTask(task);
  // The screen may change during the question, so the change is made anew after it.
  return changeWithBlending([task], () => applyChange(wish, true), cause);
}

export const withoutOutputs = (outputs: Outputs, keys: readonly string[]) =>
  outputs.filter((output) => !isAmong(keys)(output));

/**
 * Takes outputs off a screen. If it loses its last one, it stays with its devices, layers and presets, and waits for
 * another.
 */
export const deleteOutputs = (guid: string, keys: readonly string[]) =>
  changeOutputs(guid, (outputs) => withoutOutputs(outputs, keys));

/** Takes outputs off a screen for the operator, who is asked first if the audience sees what they show. */
export async function askToDeleteOutputs(guid: string, keys: readonly string[]): Promise<boolean> {
  const screen = findEditableScreen(guid);
  const text = screen && describeLoss(screen, screen.mosaic.outputs.filter(isAmong(keys)));
  if (!screen || (text && !(await askAboutOutputs({ kind: 'loss', text })))) return false;
  return deleteOutputs(guid, keys);
}
