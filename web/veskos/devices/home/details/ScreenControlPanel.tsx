/*
 * Draws a picker of the entered device's screens and, for the chosen one, the keys for freeze and
 * black and the brightness controls. The choice lives in this component and is kept as an id,
 * while the screens come from the editor store. A screen deleted elsewhere thus drops out of the
 * list but stays the chosen id, and the controls vanish until the operator picks again.
 */
import { useState } from 'react';
import { useNavigate } from 'react-router';
import { useShallow } from 'zustand/react/shallow';
import { SelectWithSuffix } from '../../../../kit/controls/smallControls';
import { useDeviceDataStore } from '../../../api/stores/deviceData';
import { HOLDS, readLight } from '../../../device/screenRules/commonState';
import { getScreensWithOutputs } from '../../../device/screenRules/screenLookup';
import { ROUTES } from '../../../foundation/config/routes';
import type { ScreenRecord } from '../../../foundation/types/screenRecord';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { useTypedWords } from '../../../foundation/ui/useTypedWords';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { mayUnfreeze, pressBlack, pressFreeze } from '../../../scenes/switching/holdScreens';
import { findHoldObstacle } from '../../../scenes/switching/switchObstacles';
import { useSwitchingFact } from '../../../scenes/switching/useSwitchingFact';
import { BrightnessControls } from '../../../screens/brightness/BrightnessControls';
import { listShares } from '../../../screens/model/memberShares';
import { dimScreens } from '../../../screens/settings/screenBrightness';
import { SwitchKey } from '../../../workspace/switching/SwitchKey';
import { useHiddenToolbarMenus } from '../../../workspace/toolbar/useHiddenToolbarMenus';
import '../../../workspace/switching/switchingBlock.css';
import './screenControlPanel.css';

/** The words that lead to the page of the simplified controls when one of them is typed. */
const USER_MODE_WORDS = ['quokbar', 'plivkanortz'];

/**
 * The buttons that freeze one screen of the entered device or make it black, whatever is chosen on the operating page.
 */
export function ScreenControlPanel({ className = '' }: { className?: string }) {
  const formatMessage = useFormatMessage();
  const navigate = useNavigate();
  useTypedWords(USER_MODE_WORDS, () => navigate(ROUTES.userMode));
  const sn = useDeviceDataStore(({ selectDeviceKey }) => selectDeviceKey) ?? '';
  // Filtering makes a new array each time, which would count as a change at each run. The shallow
  // comparison looks at the screens inside it instead. Super screens and those without a part on
  // this device are left out.
  const screens = useEditorStore(
    useShallow(({ screenListModel }) =>
      getScreensWithOutputs(screenListModel.filter((one) => !one.isSuperScreen && one.snList.includes(sn))),
    ),
  );
  // Undefined only until there is a first screen. Setting it while drawing makes React draw again
  // at once, and the test for an empty choice keeps that from repeating. The id of a deleted
  // screen is still a choice, so no other screen moves up.
  const [chosen, setChosen] = useState<string>();
  // The first screen stays the chosen one. When that is deleted elsewhere, the next press must not reach another.
  if (!chosen && screens[0]) setChosen(screens[0].guid);
  // Looked up anew at each drawing. It is undefined when the chosen screen has gone, which empties
  // the picker and removes everything below it.
  const screen = screens.find(({ guid }) => guid === chosen);
  const hidden = useHiddenToolbarMenus(screen);
  // Has to stand below the hooks, which run even when there is no screen.
  if (screens.length === 0) return null;
  // The brightness controls are keyed by screen, so nothing half set for one screen is carried to
  // the next. What they show and what they change both come from listShares of the same screen.
  return (
    <section className={`screen-control-panel ${className}`} aria-label={formatMessage({ id: 'screen-control' })}>
      <h2 className="group-title">{formatMessage({ id: 'screen-control' })}</h2>
      <SelectWithSuffix
        aria-label={formatMessage({ id: 'screen-list' })}
        placeholder={formatMessage({ id: 'please-select' })}
        value={screen?.guid}
        options={screens.map(({ guid, name }) => ({ value: guid, label: name }))}
        onChange={setChosen}
      />
      {screen && (
        <div className="top-controls">
          <HoldKeys screen={screen} />
        </div>
      )}
      {screen && !hidden.brightness && (
        <BrightnessControls
          key={screen.guid}
          screen={screen}
          dimmed={listShares(screen)}
          apply={(choice) => dimScreens(listShares(screen), choice)}
          offersNits={!hidden.nits}
        />
      )}
    </section>
  );
}

/**
 * The functions for holding take lists of screens. Here each gets a list of the one screen, so a
 * press cannot be meant for others that are chosen on the operating page.
 */
function HoldKeys({ screen }: { screen: ScreenRecord }) {
  const obstacle = useSwitchingFact(() => findHoldObstacle([screen]));
  // The two keys differ in one point: a freeze that may be lifted ignores the obstacle, so a
  // frozen screen can be released even then, whereas black obeys the obstacle in either direction.
  return (
    <>
      <SwitchKey
        name="freeze"
        label="switching-freeze"
        tip="switching-freeze-tip"
        light={readLight([screen], HOLDS.freeze)}
        obstacle={mayUnfreeze([screen]) ? undefined : obstacle}
        onPress={() => pressFreeze([screen])}
      />
      <SwitchKey
        name="black"
        label="switching-black"
        tip="switching-black-tip"
        light={readLight([screen], HOLDS.black)}
        obstacle={obstacle}
        onPress={() => pressBlack([screen])}
      />
    </>
  );
}
