import { toast } from '../../../kit/toast/toast';
import { tellRefusal } from '../../api/changes/tellRefusal';
import { lastingOn } from '../../api/stores/terms';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import { formatMessage } from '../../foundation/messages/lookup';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { describeLoss } from '../air/describeLoss';
import { activateScreenView, selectOutputs } from '../editor/outputSelection';
import { createScreenFromEmpty } from '../lifecycle/emptyScreens';
import { isPlaceholderScreen } from '../lifecycle/isPlaceholderScreen';
import { addScreenDevice } from '../lifecycle/saveScreen';
import { isAmong, withoutOutputs } from '../mosaic/changeOutputs';
import { changeWithBlending, touchesBasicBlending } from '../mosaic/changeWithBlending';
import { askAboutOutputs, type OutputQuestion } from '../mosaic/outputQuestion';
import { runScreenMosaicTask } from '../mosaic/runScreenMosaicTask';
import { readScreen, useScreenStore } from '../stores/screenStore';
import { type ConnectorDrop, type DropPlan, planDrop } from './planDrop';

/** Stands in the list of what the operator has agreed to for all changes of the blending. */
const BLENDING = 'blending';

/**
 * Adds the connector to the screen, or replaces an output by it. True when the devices have taken it, and nothing when
 * they may still do so.
 */
export async function dropConnector(drop: ConnectorDrop, agreed: readonly string[] = []): Promise<boolean | undefined> {
  const plan = planDrop(drop);
  if (plan.refusal !== undefined) {
    toast.warning(plan.refusal);
    return false;
  }
  // The show goes on while the operator is asked. So the drop is planned anew after each answer, and what is new is
  // asked too.
  const question = listQuestions(drop.guid, plan).find(({ text }) => !agreed.includes(text));
  if (question) return (await askAboutOutputs(question)) && dropConnector(drop, [...agreed, question.text]);
  const { guid } = drop;
  const isSame = lastingOn([drop.connector.sn, ...(readScreen(guid)?.snList ?? [])]);
  const { output, outputList, usedBy } = plan;
  const { screenType } = plan.connector;
  if (isPlaceholderScreen(guid)) {
    activateScreenView(guid);
    const created = await createScreenFromEmpty(guid, output.sn, screenType);
    return created !== undefined && isSame() && dropConnector({ ...drop, guid: created }, agreed);
  }

  // A screen that has lost its last output takes the connectors of any device.
  if (!isCarriedBy(guid, output.sn)) {
    const refusal = await addScreenDevice(guid, output.sn);
    if (!isSame()) return false;
    if (refusal) {
      tellRefusal(output.sn, refusal);
      return false;
    }
    if (isCarriedBy(guid, output.sn)) return dropConnector(drop, agreed);
    // The screens could not be read again. Another try would only add the device once more, without end.
    const deviceName = readDeviceBaseInfo(output.sn)?.deviceName ?? output.sn;
    toast.warning(formatMessage({ id: 'output-editor-foreign-device' }, { deviceName }));
    return false;
  }

  const key = bottomInterfaceKey(output);
  const release = usedBy ? [{ guid: usedBy.guid, outputList: withoutOutputs(usedBy.mosaic.outputs, [key]) }] : [];
  const tasks = [...release, { guid, outputList, screenType }];
  if (!agreed.includes(BLENDING) && touchesBasicBlending(tasks)) {
    return changeWithBlending(tasks, () => dropConnector(drop, [...agreed, BLENDING]));
  }
  const outcome = runScreenMosaicTask(...tasks);
  if (useScreenStore.getState().controlScreenList.some(({ id }) => id === guid)) selectOutputs(guid, [key]);
  return outcome;
}

const isCarriedBy = (guid: string, sn: string): boolean => readScreen(guid)?.snList.includes(sn) ?? false;

function listQuestions(guid: string, { usedBy, replaced, clearsScreen, connector }: DropPlan): OutputQuestion[] {
  const names = { interfaceName: connector.alias, screenName: usedBy?.name ?? '' };
  const given = usedBy?.mosaic.outputs.filter(isAmong([bottomInterfaceKey(connector)])) ?? [];
  // A take may bring the other screen on air during the question, so that is asked anew.
  const lines = [usedBy && describeLoss(usedBy, given), formatMessage({ id: 'output-editor-in-use' }, names)];
  const text = lines.filter(Boolean).join('\n');
  const inUse = { kind: 'inUse', text } as const;
  const screen = readScreen(guid);
  const loss = screen && replaced && describeLoss(screen, [replaced]);
  const newType = { kind: 'screenType', text: formatMessage({ id: 'screen-empty-replace-screen-type' }) } as const;
  // That the screen gets another type says already that its picture goes.
  const replacement = clearsScreen ? [newType] : loss ? [{ kind: 'loss', text: loss } as const] : [];
  return [...(usedBy ? [inUse] : []), ...replacement];
}
