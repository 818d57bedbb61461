import { useEditorStore } from '../../layers/layerEditorStore';
import { SwitchEffectFields } from '../../scenes/switching/SwitchEffectFields';
import { findEffectObstacle } from '../../scenes/switching/switchObstacles';
import { useSwitchingFact } from '../../scenes/switching/useSwitchingFact';
import { screenBarActions } from './screenBarActions';

/** The effect of the next take, and its time. */
export function EffectFields() {
  const effect = useEditorStore((editor) => editor.switchEffect);
  const obstacle = useSwitchingFact(findEffectObstacle);
  return <SwitchEffectFields effect={effect} obstacle={obstacle} onChange={screenBarActions.onTimeChange} />;
}
