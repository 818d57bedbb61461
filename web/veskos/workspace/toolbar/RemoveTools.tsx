import { BrushCleaning, Trash2 } from 'lucide-react';
import { useState } from 'react';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { getScreenLayers } from '../../device/layerRules/layerLookup';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { ScreenType } from '../../foundation/enums/screen';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useShortcuts } from '../../foundation/ui/useShortcuts';
import { deleteSelectedLayers } from '../../layers/actions/deleteLayers';
import { nameLayer } from '../../layers/actions/layerRefs';
import { useEditorStore } from '../../layers/layerEditorStore';
import type { ToolObstacles } from '../../layers/placement/toolbarState';
import { ToolButton } from './ToolMenu';
import { toolbarActionHandlers } from './toolbarActionHandlers';

interface Question {
  kind: 'delete' | 'clear';
  /** The region, and the layers there or those that are selected, by their names. */
  subject: { place: string; layers: readonly string[] };
  isOnAir: boolean;
}

function nameSubject(kind: Question['kind']): Question['subject'] {
  const { activatedScreen: scene, layerList, selectedLayerData } = useEditorStore.getState();
  const layers = kind === 'clear' ? getScreenLayers(scene?.guid, layerList, [scene?.sceneType]) : selectedLayerData;
  return { place: `${scene?.guid} ${scene?.sceneType}`, layers: layers.map(nameLayer) };
}

/**
 * Whether a question is still about what it was asked for. It ends when the desk chooses something else or loads another
 * look, but not with a layer that a colleague adds or deletes.
 */
function isMeant({ kind, subject }: Question): boolean {
  const { place, layers } = nameSubject(kind);
  const areAmong = (some: readonly string[], all: readonly string[]) => some.every((name) => all.includes(name));
  const isLess = layers.length > 0 && areAmong(layers, subject.layers);
  return place === subject.place && (isLess || (kind === 'clear' && areAmong(subject.layers, layers)));
}

/** The buttons that delete and clear. Clearing always asks. Deleting asks only on air, where there is no undo. */
export function RemoveTools({ obstacles }: { obstacles: ToolObstacles }) {
  const formatMessage = useFormatMessage();
  const scene = useEditorStore(({ activatedScreen }) => activatedScreen);
  const screenName = useEditorStore(({ activatedScreenData }) => activatedScreenData?.name);
  const isMultiviewer = useEditorStore(({ activatedScreenData }) => activatedScreenData?.type === ScreenType.MVR);
  const [question, setQuestion] = useState<Question>();
  const isStale = useEditorStore(() => question && !isMeant(question));
  if (isStale) setQuestion(undefined);
  const count = useEditorStore(({ selectedLayerData }) => selectedLayerData.length);
  const ask = (kind: Question['kind'], isOnAir: boolean) => setQuestion({ kind, subject: nameSubject(kind), isOnAir });

  function askToDelete(): void {
    const { selectedLayerData: layers } = useEditorStore.getState();
    const isOnAir = !isMultiviewer && layers.some(({ layerIdObj }) => layerIdObj.sceneType === RegionFlag.PGM);
    if (isOnAir && !obstacles.remove) ask('delete', isOnAir);
    else void deleteSelectedLayers();
  }
  useShortcuts({ Delete: ({ repeat }) => !repeat && askToDelete() });

  const isClear = question?.kind === 'clear';
  const clearId = isMultiviewer ? 'mvr-layer-clear-msg' : 'layer-clear-msg';
  const deleteId = count > 1 ? 'layer-delete-several' : 'layer-del-tops';
  return (
    <>
      <ToolButton labelId="top-toolbar-delete" icon={Trash2} obstacleId={obstacles.remove} run={askToDelete} />
      <ToolButton
        labelId="top-toolbar-clear"
        icon={BrushCleaning}
        obstacleId={obstacles.clear}
        run={() => ask('clear', !isMultiviewer && scene?.sceneType === RegionFlag.PGM)}
      />
      {question && (
        <ActionDialog
          titleId={isClear ? 'top-toolbar-clear' : 'top-toolbar-delete'}
          okId="common-delete"
          isDangerous
          act={() => void (isClear ? toolbarActionHandlers.onClear() : deleteSelectedLayers())}
          onClose={() => setQuestion(undefined)}
        >
          <strong>{isMultiviewer ? screenName : `${screenName} · ${question.isOnAir ? 'PGM' : 'PVW'}`}</strong>
          <p>{formatMessage({ id: isClear ? clearId : deleteId }, { count })}</p>
          {question.isOnAir && <p className="flaw">{formatMessage({ id: 'layer-tool-clear-pgm' })}</p>}
        </ActionDialog>
      )}
    </>
  );
}
