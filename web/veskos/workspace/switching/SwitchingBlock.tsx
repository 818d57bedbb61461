import { hostTaps } from '../../../kit/gestures/hostTaps';
import { HOLDS, readLight } from '../../device/screenRules/commonState';
import { MixedSwitchState } from '../../foundation/enums/editor';
import { OnOff } from '../../foundation/enums/screen';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { ViewGuard } from '../../foundation/ui/ViewGuard';
import { toOnOff } from '../../foundation/utils/toOnOff';
import { useEditorStore } from '../../layers/layerEditorStore';
import { mayUnfreeze } from '../../scenes/switching/holdScreens';
import { isControllerDisplaySelected, isOffered } from '../../scenes/switching/offeredItems';
import { findHoldObstacle, findSettingObstacle, findSwitchObstacle } from '../../scenes/switching/switchObstacles';
import { getHoldTargets, getSwitchTargets } from '../../scenes/switching/switchTargets';
import { useSwitchingFact } from '../../scenes/switching/useSwitchingFact';
import { ActionNotes } from './ActionNotes';
import { EffectFields } from './EffectFields';
import { SwitchKey } from './SwitchKey';
import { SwitchStatus } from './SwitchStatus';
import { screenBarActions as actions } from './screenBarActions';
import { TBar } from './TBar';
import './switchingBlock.css';

const { opened, unopen } = MixedSwitchState;

export function SwitchingBlock() {
  const formatMessage = useFormatMessage();
  const freezeLight = useSwitchingFact(() => readLight(getHoldTargets(), HOLDS.freeze));
  const blackLight = useSwitchingFact(() => readLight(getHoldTargets(), HOLDS.black));
  const previewLight = useSwitchingFact(() => readLight(getSwitchTargets(), HOLDS.preview));
  const isSwapOn = useEditorStore((editor) => editor.enableSwap === OnOff.on);
  const hasPreviewKey = useSwitchingFact(() => isOffered('screenPreview'));
  const hasTakeScreenKey = useSwitchingFact(() => isOffered('screenPreview') && isOffered('screenTakeMode'));
  const isControllerDisplay = useSwitchingFact(isControllerDisplaySelected);
  const canUnfreeze = useSwitchingFact(mayUnfreeze);
  const holdObstacle = useSwitchingFact(findHoldObstacle);
  const settingObstacle = useSwitchingFact(findSettingObstacle);
  const matchObstacle = useSwitchingFact(() => findSwitchObstacle('match'));
  const cutObstacle = useSwitchingFact(() => findSwitchObstacle('cut'));
  const takeObstacle = useSwitchingFact(() => findSwitchObstacle('take'));

  return (
    <section ref={hostTaps} className="switching-block" aria-label={formatMessage({ id: 'switching-block' })}>
      <ViewGuard isHidden>
        <ActionNotes />
        <SwitchStatus />
      </ViewGuard>
      <div className="keys narrow-fields">
        <ViewGuard isHidden>
          <EffectFields />
        </ViewGuard>
        {hasPreviewKey && (
          <SwitchKey
            name="preview"
            label="switching-preview"
            tip="switching-preview-tip"
            light={previewLight}
            obstacle={takeObstacle}
            onPress={actions.onScreenPreview}
          />
        )}
        {hasTakeScreenKey && (
          <SwitchKey
            name="takeScreen"
            label="screen-take-display"
            tip="switching-take-tip"
            obstacle={takeObstacle}
            onPress={actions.onTakeScreen}
          />
        )}
        <SwitchKey
          name="freeze"
          label="switching-freeze"
          tip="switching-freeze-tip"
          light={freezeLight}
          obstacle={canUnfreeze ? undefined : holdObstacle}
          onPress={actions.onScreenFrz}
        />
        <SwitchKey
          name="black"
          label="switching-black"
          tip="switching-black-tip"
          light={blackLight}
          obstacle={holdObstacle}
          onPress={actions.onScreenFtb}
        />
        <SwitchKey
          name="swap"
          label="func-name-other-swp"
          tip="switching-swap-tip"
          light={isSwapOn ? opened : unopen}
          obstacle={settingObstacle}
          onPress={() => actions.onSwap({ enable: toOnOff(!isSwapOn) })}
        />
        {!isControllerDisplay && (
          <SwitchKey
            name="match"
            label="switching-match"
            tip="switching-match-tip"
            obstacle={matchObstacle}
            onPress={actions.onScreenMatch}
          />
        )}
        <SwitchKey
          name="cut"
          label="func-name-other-cut"
          tip="switching-cut-tip"
          obstacle={cutObstacle}
          onPress={actions.onScreenCut}
        />
        <SwitchKey
          name="take"
          label="func-name-other-take"
          tip="switching-take-tip"
          obstacle={takeObstacle}
          onPress={actions.onScreenTake}
        />
      </div>
      <ViewGuard isHidden>{!isControllerDisplay && <TBar />}</ViewGuard>
    </section>
  );
}
