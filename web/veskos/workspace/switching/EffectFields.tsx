import { useEditorStore } from '../../layers/layerEditorStore';
import { SwitchEffectFields } from '../../scenes/switching/SwitchEffectFields';
import { findEffectObstacle, findSettingObstacle } from '../../scenes/switching/switchObstacles';
import { useSwitchingFact } from '../../scenes/switching/useSwitchingFact';
import { screenBarActions } from './screenBarActions';

/**
 * The fields for the effect of the next take and its time. A device that offers no choice of effects takes the time all
 * the same.
 */
export function EffectFields() {
  const effect = useEditorStore((editor) => editor.switchEffect);
  const effectObstacle = useSwitchingFact(findEffectObstacle);
  const timeObstacle = useSwitchingFact(findSettingObstacle);
  return (
    <SwitchEffectFields
      effect={effect}
      effectObstacle={effectObstacle}
      timeObstacle={timeObstacle}
      onChange={screenBarActions.onTimeChange}
    />
  );
}
