import { Checkbox, Popover } from 'antd';
import { Settings2 } from 'lucide-react';
import { useState } from 'react';
import { keyFrameStatusAtom } from '../../device/core/modelStores';
import { SceneSettingOption as Option } from '../../foundation/enums/editor';
import type { MessageId } from '../../foundation/messages/lookup';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useEditorStore } from '../../layers/layerEditorStore';
import { PresetEffectFields } from './PresetEffectFields';
import type { SceneDisplayOption } from './sceneDisplayOption';

/** The options that the store lists while they are switched off. All others are listed while they are on. */
const LISTED_WHEN_OFF = [Option.takeSpecialEffects, Option.executeKeyframes];

export function SceneOptions({ offer }: { offer: Exclude<SceneDisplayOption, 'none'> }) {
  const formatMessage = useFormatMessage();
  const listed = useEditorStore(({ sceneSettingCheckbox }) => sceneSettingCheckbox);
  // Key frames run unless a device has reported that they do not.
  const runsKeyFrames = useAtomValue(keyFrameStatusAtom) !== false;
  const [isOpen, setOpen] = useState(false);
  const title = formatMessage({ id: offer === 'effects' ? 'preset-special-effects-settings' : 'preset-load-setting' });

  function tick(option: Option, id: MessageId, forcedOnBecause?: MessageId) {
    const others = listed.filter((other) => other !== option);
    const isListed = listed.includes(option);
    return (
      <span title={forcedOnBecause && formatMessage({ id: forcedOnBecause })}>
        <Checkbox
          checked={Boolean(forcedOnBecause) || isListed !== LISTED_WHEN_OFF.includes(option)}
          disabled={Boolean(forcedOnBecause)}
          onChange={() => useEditorStore.getState().setSettingCheckbox(isListed ? others : [...others, option])}
        >
          {formatMessage({ id })}
        </Checkbox>
      </span>
    );
  }

  const hasEffect = !listed.includes(Option.takeSpecialEffects);
  const content = (
    <div className="preset-options">
      {offer === 'showSerial' && tick(Option.showSerial, 'display-scene-id')}
      {offer === 'effects' && <PresetEffectFields />}
      {offer === 'executeKeyframes' && (
        <span title={formatMessage({ id: 'preset-key-frames-splicing' })}>
          <Checkbox disabled checked={runsKeyFrames}>
            {formatMessage({ id: 'preset-load-setting-key-frame' })}
          </Checkbox>
        </span>
      )}
      {offer === 'switchOptions' && (
        <>
          {tick(Option.screenView, 'screen-view-follows-preset')}
          {tick(Option.takeSpecialEffects, 'preset-switch')}
          {tick(
            Option.executeKeyframes,
            'preset-load-setting-key-frame',
            hasEffect ? 'preset-key-frames-on' : undefined,
          )}
        </>
      )}
    </div>
  );
  return (
    <Popover
      trigger="click"
      placement="rightTop"
      arrow={false}
      destroyOnHidden
      title={title}
      content={content}
      open={isOpen}
      onOpenChange={setOpen}
      // The menu stands beside its button in the document, so that the Tab key leads into it.
      getPopupContainer={(button) => button.parentElement ?? document.body}
    >
      <IconButton icon={Settings2} label={title} aria-expanded={isOpen} />
    </Popover>
  );
}
