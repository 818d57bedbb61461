import { type MouseEvent, useMemo } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { ignoreSecondTap } from '../../../kit/controls/modals/secondTap';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { findReferredLayer, type LayerRef } from '../../layers/actions/layerRefs';
import { useEditorStore } from '../../layers/layerEditorStore';
import { findEditorScreen } from '../../layers/lookups/findEditorScreen';
import { isOwnSave } from '../../scenes/list/notePreset';
import { presetsAtom } from '../../scenes/list/presets';
import { areNotesShownAtom } from '../../scenes/switching/actionNotes';
import { isScreenOnAir } from '../../screens/air/isScreenOnAir';
import { useAir } from '../../screens/air/useAir';
import { useScreenStore } from '../../screens/stores/screenStore';
import { returnToCanvas } from '../canvas/canvasHost';
import { deleteQuestionAtom, type DeleteQuestion as Question, withdrawDeleteQuestion } from './askToDelete';
import './deleteQuestion.css';

/** Asks the open question about deletion beside the switching block, or at the lower edge of a page without one. */
export function DeleteQuestion({ isElsewhere = false }) {
  const question = useAtomValue(deleteQuestionAtom);
  const hasSwitchingBlock = useAtomValue(areNotesShownAtom);
  return question && !(isElsewhere && hasSwitchingBlock) ? <Asked {...question} /> : null;
}

/**
 * The question itself. It covers nothing and takes no focus, since the show goes on meanwhile, and it follows what others
 * do to the things that it names.
 */
function Asked({ presets = [], screenGuids = [], layers = [], askedAtMs, remove }: Question) {
  const formatMessage = useFormatMessage();
  const presetNames = useAtomValue(presetsAtom).flatMap((preset) => {
    const asked = presets.find(({ serial }) => serial === preset.serial);
    const isSame = isOwnSave(preset) || preset.sceneInfoList.some(({ guid }) => asked?.guids.includes(guid));
    return asked && isSame ? `${preset.serial} ${preset.name}` : [];
  });
  const rows = useScreenStore(({ screenList }) => screenList).filter(({ id }) => screenGuids.includes(id));
  const screensOnAir = useNamesOnAir(screenGuids);
  const cleared = useEditorStore(() => describeLayers(layers));
  const names = [...presetNames, ...rows.map(({ name }) => name), ...(cleared ? [cleared] : [])];
  if (names.length === 0) return null;
  const onAir = cleared
    ? formatMessage({ id: 'layer-tool-clear-pgm' })
    : screensOnAir && formatMessage({ id: 'desk-delete-on-air' }, { names: screensOnAir });

  const [one, several] =
    presets.length > 0
      ? (['preset-delete-tips', 'desk-delete-presets'] as const)
      : ([cleared ? 'layer-clear-msg' : 'screen-del-tops', 'desk-delete-screens'] as const);
  const answer = (act?: () => unknown) => (event: MouseEvent<HTMLElement>) => {
    returnToCanvas(event);
    withdrawDeleteQuestion();
    act?.();
  };
  return (
    <div className="delete-question" role="alert" data-on-air={onAir !== ''} {...ignoreSecondTap(askedAtMs)}>
      <div>
        <p title={names.join('\n')}>
          <strong>{formatMessage({ id: names.length > 1 ? several : one }, { count: names.length })}</strong>{' '}
          {names.join(', ')}
        </p>
        {onAir && <p title={onAir}>{onAir}</p>}
      </div>
      {/* The harmless answer lies next to the switching keys, where a hurried hand may miss one. */}
      <KitButton danger type="primary" onClick={answer(remove)}>
        {formatMessage({ id: screensOnAir ? 'screen-delete-on-air-ok' : 'common-delete' })}
      </KitButton>
      <KitButton onClick={answer()}>{formatMessage({ id: 'common-action-cancel' })}</KitButton>
    </div>
  );
}

/** Names the layers that are still there, after their screen. A cut or preset takes them away, and with them the question. */
function describeLayers(refs: readonly LayerRef[]): string {
  const layers = refs.flatMap((ref) => findReferredLayer(ref) ?? []);
  const screen = findEditorScreen(layers[0]?.layerIdObj.screenGuid);
  return screen ? `${screen.name} · PGM: ${layers.map(({ general }) => general.name).join(', ')}` : '';
}

/** Names those of the screens that are on air. The members of a super screen stay there without it. */
function useNamesOnAir(guids: readonly string[]): string {
  const allScreen = useScreenStore((state) => state.allScreen);
  const screens = allScreen.filter(({ guid, isSuperScreen }) => !isSuperScreen && guids.includes(guid));
  const devices = JSON.stringify(screens.flatMap(({ snList }) => snList));
  const all = useMemo(() => ({ snList: JSON.parse(devices) as string[] }), [devices]);
  const readNames = () => screens.filter(isScreenOnAir).map(({ name }) => name);
  return useAir(all, () => readNames().join(', '));
}
