/*
 * Shows the lights of the console in groups, with a tip about the main screen and a button that
 * resets them all. A reading fills the lights atom, the atom's list is sorted into the groups that
 * hold each light, and every group left with lights becomes a block of rows. Nothing of this is
 * shown before the reading has succeeded.
 */
import { useEffect, useMemo, useState } from 'react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { KitIcon } from '../../../../kit/controls/iconFont';
import { SectionRows } from '../../../../kit/form/SectionRows';
import { SettingSection } from '../../../../kit/form/SettingSection';
import { useServiceReading } from '../../../device/hooks/useServiceReading';
import { freeControls } from '../../../device/settings/deskControls';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import type { LightRecord } from '../../../foundation/types/consoleSettings';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { ReadingFailure } from '../../settingsPage/ReadingFailure';
import { consoleLightsAtom, readLights, resetLights } from './consoleLights';
import { LightColourRow } from './LightColourRow';
import { LIGHT_GROUPS, type LightGroup, LightSection } from './lightSections';
import './lights.css';

/** The brightness from which on the main screen grows warm, in per cent. */
const WARM_BRIGHTNESS = 80;

/** The tab for the screens and lamps of the console, as far as it has them. */
export function LightSettingsView() {
  const formatMessage = useFormatMessage();
  const lights = useAtomValue(consoleLightsAtom);
  const { isRead, failure, readAgain } = useServiceReading(readLights);
  const [isResetting, setResetting] = useState(false);
  // The effect does nothing on arrival. It hands freeControls to React as the cleanup, which runs
  // when the tab is left.
  useEffect(() => freeControls, []);

  // A group without lights falls away here, so the tab shows only what the console has. This
  // stands above the early return because hooks must run in the same order at each render.
  const groups = useMemo(
    () =>
      LIGHT_GROUPS.map((group) => ({ ...group, lights: lights.filter(group.holds) })).filter(
        (group) => group.lights.length > 0,
      ),
    [lights],
  );
  // The fields wait for a fresh reading, as what is known from an earlier visit may have changed since.
  if (!isRead || groups.length === 0) return failure && <ReadingFailure failure={failure} onRetry={readAgain} />;

  // Without a group for the main screen this is undefined, and the tip is left out. With one, the
  // tip appears at a brightness of 80 but not at 79.
  const [mainScreen] = groups.find(({ key }) => key === LightSection.led)?.lights ?? [];
  // The button shows that it is busy until resetLights has ended.
  async function reset(): Promise<void> {
    setResetting(true);
    await resetLights();
    setResetting(false);
  }
  return (
    <section className="console-lights">
      {mainScreen && mainScreen.brightness >= WARM_BRIGHTNESS && (
        <p className="tip">
          <KitIcon type="icon-information-line" />
          {formatMessage({ id: 'panel-setting-light-tips' })}
        </p>
      )}
      <div className="light-groups">
        {groups.map((group) => (
          <GroupRows key={group.key} group={group} />
        ))}
      </div>
      <KitButton data-command="reset-lights" loading={isResetting} onClick={() => void reset()}>
        {formatMessage({ id: 'common-action-reset' })}
      </KitButton>
    </section>
  );
}

type ShownGroup = LightGroup & { lights: readonly LightRecord[] };

function GroupRows({ group: { key, table, colourIds, lights } }: { group: ShownGroup }) {
  // Labels and lights are matched by their place in the lists. With two labels and one light, the
  // second row is undefined and React draws nothing for it. A light beyond the last label gets no
  // colour row, so the order of the lights matters.
  const colours = colourIds.map((labelId, row) => {
    const light = lights[row];
    return light && <LightColourRow key={labelId} light={light} labelId={labelId} />;
  });
  // A group whose table has a switch path is drawn as a SettingSection, which takes the colour
  // rows as its children. Any other gets plain rows with the colours below. The comparison of keys
  // relies on the order of LightSection, so a new section must be placed there with care.
  return (
    <div className="light-group" data-lights={LightSection[key]} data-ends={key >= LightSection.dorazi}>
      {table.switchPath ? (
        <SettingSection section={table} things={lights}>
          {colours}
        </SettingSection>
      ) : (
        <div className="fenn-section-rows">
          <SectionRows section={table} things={lights} />
          {colours}
        </div>
      )}
    </div>
  );
}
