/*
 * Tests an input card with eight SDI channels by showing them all on one screen while the operator
 * plugs in cables. The view writes the choice between SDI and HDMI into a shared atom, and the run
 * reads it once to switch the card's connectors. The screens are cleared first, then the
 * connectors are switched, and only then are the channels listed and opened, since the list
 * depends on the switch. After that the run follows the cables and asks the operator for a
 * verdict.
 */
import { PanelRadio } from '../../../../kit/controls/smallControls';
import type { InterfaceSelectorGroup } from '../../../devices/connectorChoice/connectorGroups';
import { InterfaceType } from '../../../foundation/enums/interface';
import { createAtom } from '../../../foundation/stores/atom';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import type { InterfaceRecord } from '../../../foundation/types/interface';
import { productionTest, type TestRun } from '../runner/productionTest';
import { formatProductionText, useProductionText } from '../runner/productionText';
import { useTestRun } from '../runner/testRunner';
import { ConnectorTable } from './ConnectorTable';
import { listOnlineCards, switchConnectors } from './connectorTypes';
import { followCables } from './followDevice';
import { clearScreens, createTestScreen, openPicture } from './quickConfig';
import {
  describeConnector,
  isPluggedIn,
  listPictureInputs,
  listWorkingInputs,
  lockOutput,
  tellLocked,
} from './testedConnectors';

const CHANNELS = 8;

/** What the first four channels can be. The others are always SDI. */
const CHOICES = ['production-sdi8-option-sdi', 'production-sdi8-option-hdmi'] as const;
/**
 * Holds an index into CHOICES: 0 is SDI and 1 is HDMI. The view sets it, and the run compares it
 * with 0.
 */
export const sdi8ChoiceAtom = createAtom('production-sdi8-choice', 0);

const isOnSlot =
  (slotId: number | undefined) =>
  ({ interfaceIdObj }: InterfaceRecord) =>
    interfaceIdObj.slotId === slotId;

/** The input card with eight SDI channels, whose first four can be HDMI instead. */
function findCard(sn: string) {
  // Starts from all picture inputs, not only the working ones, so that SDI channels that stand
  // idle while HDMI is chosen still count.
  const sdis = listPictureInputs(sn).filter(({ type }) => type === InterfaceType.SDI_12G);
  // The count has to be exactly eight. A card with four SDI_12G inputs is passed over, and the
  // first online card that fits is taken.
  return listOnlineCards(sn).find(({ slotId }) => sdis.filter(isOnSlot(slotId)).length === CHANNELS);
}

const listChannels = (sn: string) => listWorkingInputs(sn).filter(isOnSlot(findCard(sn)?.slotId ?? -1));

/**
 * Chooses the connector of a channel that is of the wanted type. A channel that can only be SDI stands in no group, or
 * alone in one.
 */
const chooseChannelType =
  (isSdi: boolean) =>
  ({ selectorList }: Pick<InterfaceSelectorGroup, 'selectorList'>): number[] => {
    // For HDMI the flag is false, so the first connector that is not SDI_12G is taken. A group
    // with SDI alone has none, and falls back to its first connector.
    const wanted = selectorList.find(({ type }) => (type === InterfaceType.SDI_12G) === isSdi) ?? selectorList[0];
    return wanted ? [wanted.interfaceId] : [];
  };

/** Runs the test of the eight channels. All are on one screen, each in a window of its own. */
async function runSdi8Test(run: TestRun<true>): Promise<void> {
  const { sn, log, note, tell, fail, show, askForVerdict } = run;
  tell('production-input-interface-test-configuring');
  await clearScreens(run);
  const card = findCard(sn);
  if (!card) return fail(formatProductionText({ id: 'production-no-input-interface' }));
  await switchConnectors(run, card, chooseChannelType(sdi8ChoiceAtom.get() === 0));
  // Listed after the switch, because a different connector of a group may be the working one by
  // then.
  const channels = listChannels(sn).map(({ interfaceId }) => interfaceId);
  const output = lockOutput(run);
  tellLocked(run, 'production-log43', output);
  await openPicture(run, await createTestScreen(run, output))(channels);
  show(true);
  await followCables(run, {
    before: [],
    list: () => listChannels(sn),
    isPluggedIn,
    onEvent(channel, event) {
      const words = describeConnector(sn, channel);
      if (event === 'pulledOut') {
        log('production-log51', words);
        return;
      }
      note(`${formatProductionText({ id: 'production-sdi-input-connected' })} ${words.name}`);
      // Asked at each cable that is plugged in, whereas one that is pulled out is only logged.
      askForVerdict();
    },
  });
}

export const sdi8Test = productionTest<true>({
  key: 'sdi8',
  titleId: 'production-menu-sdi8',
  stepIds: ['production-sdi8-step1', 'production-sdi8-step2', 'production-sdi8-step3'],
  buttonId: 'production-one-click-config',
  promptId: 'production-complete-enter-test',
  judge: 'operator',
  waitsForOperator: true,
  isOffered: ({ sn }) => findCard(sn) !== undefined,
  cables: CHANNELS,
  run: runSdi8Test,
  Live: function Sdi8Channels() {
    const format = useProductionText();
    // The choice is locked during a run, because the run reads it only once.
    const isRunning = useTestRun((run) => run.isRunning);
    return (
      <>
        <div className="channel-choice">
          <span>{format({ id: 'production-sdi8-method' })}</span>
          <PanelRadio
            tabArray={CHOICES}
            clickedIndex={useAtomValue(sdi8ChoiceAtom)}
            disabled={isRunning}
            onClick={(index) => sdi8ChoiceAtom.set(index)}
          />
          <span>{format({ id: 'production-sdi8-fixed-tip' })}</span>
        </div>
        <ConnectorTable titleId="production-menu-sdi8" list={listChannels} />
      </>
    );
  },
});
