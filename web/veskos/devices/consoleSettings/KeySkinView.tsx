/*
 * Lets the operator pick one of five key skins, each drawn on a small sample panel. The skin in
 * use comes from useKeySkin, which is asked for a reading once the view is shown, and a radio
 * button is checked when its number equals skinData.interfaceCurrent. A click goes to chooseSkin
 * and keeps no choice here, so the mark moves only when skinData changes. A choice that fails
 * leaves the marks alone and is told in a toast.
 */
import { useEffect, useId } from 'react';
import { StateMark } from '../../../kit/controls/smallControls';
import { toast } from '../../../kit/toast/toast';
import { describeRefusal } from '../../api/changes/tellRefusal';
import { CONSOLE_CONSTANTS } from '../../desk/constants';
import { KeyPanelView } from '../../desk/panel/KeyPanelView';
import { chooseSkin, useKeySkin } from '../../desk/panel/useKeySkin';
import { DeskUseType } from '../../foundation/enums/deskConfig';
import { KeyLight } from '../../foundation/enums/deskKeys';
import { ScreenNumber } from '../../foundation/enums/keyArea';
import type { KeyArea } from '../../foundation/types/deskKeys';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import './keySkins.css';

/**
 * The order counts, because a skin's number is its place in this list plus one: the fourth name
 * belongs to skin 4. A name put in between would shift the numbers of all names after it.
 */
const SKIN_NAMES = [
  ...(['device-setting-peeling-name-1', 'device-setting-peeling-name-2', 'device-setting-peeling-name-3'] as const),
  ...(['device-setting-peeling-name-4', 'device-setting-peeling-name-5'] as const),
];

/** The lights of the sample keys. They are enough to show a skin, with one key for each light. */
const SAMPLE_LIGHTS = [KeyLight.lit, KeyLight.active, KeyLight.preview, KeyLight.programme, KeyLight.dark];
const SAMPLE_HEIGHT_PX = 60;

const { KEY_SIZE, KEY_GAP } = CONSOLE_CONSTANTS;
/**
 * Five keys have four gaps between them, so the width takes off the gap that would follow the last
 * key. The 5 is written out and has to change together with SAMPLE_LIGHTS.
 */
const SAMPLE: KeyArea = {
  screenId: ScreenNumber.screen1,
  x: 0,
  y: 0,
  width: 5 * (KEY_SIZE + KEY_GAP) - KEY_GAP,
  height: KEY_SIZE,
  currentIndex: 0,
  pageSize: SAMPLE_LIGHTS.length,
  children: SAMPLE_LIGHTS.map((state, place) => ({
    key: place,
    index: place + 1,
    text: `${place + 1}`,
    x: place * (KEY_SIZE + KEY_GAP),
    y: 0,
    type: '',
    state,
    areaFixId: ScreenNumber.screen1,
  })),
};

/** The view in which the operator chooses how the keys of the console look. */
export function KeySkinView() {
  const formatMessage = useFormatMessage();
  const id = useId();
  const { skinData, getSkinData } = useKeySkin();
  // The void makes the effect return nothing. React would otherwise get the promise where it
  // expects a cleanup function.
  useEffect(() => void getSkinData(), [getSkinData]);

  async function choose(skin: number): Promise<void> {
    const failure = await chooseSkin(skin);
    if (failure) toast.error(describeRefusal(failure));
  }
  return (
    <div className="key-skins" role="radiogroup" aria-label={formatMessage({ id: 'console-tab-panel' })}>
      {SKIN_NAMES.map((nameId, place) => {
        const skin = place + 1;
        const isUsed = skinData.interfaceCurrent === skin;
        return (
          // The label names its field, or it would stand for the first key of its sample.
          <label key={nameId} htmlFor={`${id}${skin}`} data-skin-choice={skin} data-chosen={isUsed}>
            <span className="sample" inert>
              <KeyPanelView
                keyList={[SAMPLE]}
                skin={skin}
                useType={DeskUseType.configModel}
                height={SAMPLE_HEIGHT_PX}
              />
            </span>
            <input
              id={`${id}${skin}`}
              type="radio"
              name="key-skin"
              checked={isUsed}
              onChange={() => void choose(skin)}
            />
            {formatMessage({ id: nameId })}
            {isUsed && <StateMark tone="active">{formatMessage({ id: 'device-current-used-peeling-name' })}</StateMark>}
          </label>
        );
      })}
    </div>
  );
}
