import { type Ref, useEffect, useMemo, useState } from 'react';
import { useProjectEnd } from '../../../device/hooks/useProjectEnd';
import { findScreenByGuid } from '../../../device/screenRules/screenLookup';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { PanelRadioTabs } from '../../../foundation/ui/PanelRadioTabs';
import { FoldButton, SidePanel } from '../../../foundation/ui/SidePanel';
import { isWallLocked } from '../../../screens/led/wallObstacle';
import { useScreenStore } from '../../../screens/stores/screenStore';
import { WallDiagram } from '../diagram/WallDiagram';
import type { WallControl } from '../diagram/WallView';
import { buildWallScene } from '../diagram/wallScene';
import { useWallSources } from '../useWallSources';
import { useWallLook } from '../viewOptions';
import { AdjustSection } from './AdjustSection';
import { CoefficientSection } from './CoefficientSection';
import { forgetTakenOff, getTouched, restoreCorrection, useCorrection } from './correctionActions';
import { type CorrectionTarget, findTarget, isEdgeKey, listTargets, type TargetKind } from './correctionTargets';
import { DisplayModeSection } from './DisplayModeSection';
import { forgetCoefficients, forgetLostCabinets } from './readCoefficients';
import './correction.css';

const TABS = ['led-fix-attr-tab-seams', 'brightness', 'wall-correction-coefficients'] as const;
const KINDS = [
  ['edge', 'wall-correction-edge'],
  ['cabinet', 'led-coefficient-upload-correction-obj2'],
  ['module', 'led-coefficient-upload-correction-obj3'],
] as const satisfies readonly (readonly [TargetKind, string])[];
/** The diagram marks no selection here, because what is picked has marks of its own. */
const NO_SELECTION: ReadonlySet<string> = new Set();
const PICKED_COLOUR = '#17CF2A';

/** The view in which an LED screen is corrected: its seams, its brightness and its coefficients. */
export function CorrectionView({ guid, control }: { guid: string; control: Ref<WallControl> }) {
  const formatMessage = useFormatMessage();
  const sources = useWallSources(guid);
  const scene = useMemo(() => buildWallScene(sources), [sources]);
  const screen = useScreenStore(({ allScreen }) => findScreenByGuid(guid, allScreen));
  const look = useWallLook(NO_SELECTION);
  const touched = useCorrection((state) => getTouched(state, guid));
  const pending = useCorrection(({ pendingSeams }) => pendingSeams);
  const [tab, setTab] = useState(0);
  const [wishedKind, setKind] = useState<TargetKind>('edge');
  const [picked, setPicked] = useState<ReadonlySet<string>>(new Set());

  useEffect(() => {
    void restoreCorrection();
    return forgetCoefficients;
  }, []);
  useEffect(() => forgetLostCabinets(scene), [scene]);
  // Changes may be noted after their cabinet has gone: those of a slow answer, and those that outlast a reload.
  useEffect(() => forgetTakenOff(guid, scene), [guid, scene, touched, pending]);
  useProjectEnd(
    sources.shares.map(({ sn }) => sn),
    () => {
      setPicked(new Set());
      forgetCoefficients();
    },
  );

  // Only seams are adjusted at edges, which the other tabs do not offer.
  const kinds = tab === 0 ? KINDS : KINDS.slice(1);
  const kind = kinds.some(([one]) => one === wishedKind) ? wishedKind : 'cabinet';
  const targets = useMemo(() => {
    // One cabinet without power or cable, which cannot be read, would keep all others from being adjusted.
    const reached = picked.size === 0 ? [] : scene.cabinets.filter(({ record }) => record);
    return listTargets(kind, reached).filter(({ key }) => picked.has(key));
  }, [scene, kind, picked]);
  const marks = useMemo(
    () => targets.map((target) => ({ ...target, colour: PICKED_COLOUR, isFilled: true })),
    [targets],
  );

  function pick(added: readonly CorrectionTarget[], isAdding: boolean): void {
    const next = new Set(isAdding ? picked : []);
    const [only] = added;
    // One more click on a target takes it out again.
    const isTakenOut = added.length === 1 && only && next.delete(only.key);
    if (!isTakenOut) for (const { key } of added) next.add(key);
    setPicked(next);
  }

  const isLocked = screen !== undefined && isWallLocked(screen);
  const common = { guid, scene, targets, obstacle: isLocked ? formatMessage({ id: 'wall-locked' }) : undefined };
  return (
    <div className="correction-view">
      <WallDiagram
        scene={scene}
        look={look}
        control={control}
        marks={marks}
        label={formatMessage({ id: 'led-fix-device-fix' })}
        onPick={({ cabinet, point, isAdding }) => {
          const target = findTarget(kind, cabinet, point);
          pick(target ? [target] : [], isAdding);
        }}
        onBand={(cabinets, isAdding) => pick(listTargets(kind, cabinets), isAdding)}
      />
      <SidePanel name="wall-correction" side="right" label={formatMessage({ id: 'led-fix-device-fix' })}>
        <header className="panel-header title-bar">
          <h2 className="panel-header-title">{formatMessage({ id: 'led-fix-device-fix' })}</h2>
          <FoldButton />
        </header>
        <DisplayModeSection key={guid} guid={guid} canvases={scene.canvases} />
        <PanelRadioTabs tabArray={TABS} clickedIndex={tab} onClick={setTab} />
        <div className="section" data-tab={TABS[tab]}>
          <PanelRadioTabs
            tabArray={kinds.map(([, id]) => id)}
            clickedIndex={kinds.findIndex(([one]) => one === kind)}
            onClick={(index) => {
              setKind(kinds[index]?.[0] ?? 'cabinet');
              setPicked(new Set());
            }}
          />
          <p className="quiet">
            {targets.length > 0
              ? formatMessage({ id: 'box-maintain-select-data' }, { num: targets.length })
              : formatMessage({ id: tab === 0 ? 'led-fix-seams-tips' : 'wall-correction-pick' })}
          </p>
          {tab === 0 && <AdjustSection key="seams" effect="seams" {...common} />}
          {tab === 1 && <AdjustSection key="light" effect="light" {...common} />}
          {tab === 2 && <CoefficientSection key={guid} {...common} isWhole={[...picked].every(isEdgeKey)} />}
        </div>
      </SidePanel>
    </div>
  );
}
