import { X } from 'lucide-react';
import { useEffect, useMemo, useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { PanelRadio, SelectWithSuffix } from '../../../kit/controls/smallControls';
import { toast } from '../../../kit/toast/toast';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { tellRefusal } from '../../api/changes/tellRefusal';
import type { Failure } from '../../api/client/serviceReply';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { lasting } from '../../api/stores/terms';
import { getDeviceInputGroups } from '../../device/connectors/deviceInputs';
import { useProjectEnd } from '../../device/hooks/useProjectEnd';
import { useDeviceObstacle } from '../../device/settings/useDeviceObstacle';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { InterfaceType } from '../../foundation/enums/interface';
import { LayerSourceType } from '../../foundation/enums/source';
import { findKnownDevice } from '../../foundation/instances/currentDevice';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import {
  readDeviceInterfaceList,
  readDeviceLayerList,
  readDeviceLiveBkgSourceList,
} from '../../foundation/stores/readDeviceSections';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useEditGuard } from '../../foundation/ui/editGuard';
import { IconButton } from '../../foundation/ui/IconButton';
import { leaveEdit } from '../../foundation/ui/leaveEdit';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelSection } from '../../foundation/ui/PanelSection';
import { listMergedLayouts, listMergedSources, type MergedSource } from '../../inputs/mergedSources/mergedCells';
import { assessMergedSource, saveMergedSource } from '../../inputs/mergedSources/mergedSourceController';
import {
  findDraftFlaw,
  getDraftSlot,
  openMergedSource,
  startMergedSource,
  toMergedRequest,
  type UnnumberedRequest,
  withInput,
  withLayout,
  withNumber,
  withoutInput,
} from '../../inputs/mergedSources/mergedSourceDraft';
import { isSourceShownIn } from '../../inputs/sources/sourceUse';
import { EditorMode, editorModeAtom } from '../../layers/editorMode';
import { useEditorStore } from '../../layers/layerEditorStore';
import { listShownDevices } from '../mainLayout/shownDevices';
import { InterfaceSourceList } from './InterfaceSourceList';
import { MergedSourceAttr } from './MergedSourceAttr';
import { canMergeSources } from './MergedSourceButton';
import { MergedSourceContent } from './MergedSourceContent';
import { MergedSourceTemplatePicker } from './MergedSourceTemplatePicker';
import { useMergedSourceDraft } from './useMergedSourceDraft';
import './mergedSources.css';

/**
 * The editor in which several inputs become one source. It stands in the place of the canvas, while the show can go on
 * beside it.
 */
export function MergedSourceEditor() {
  const formatMessage = useFormatMessage();
  const shown = useEditorStore(useShallow(listShownDevices));
  const [chosen, choose] = useState<string>();
  // The editor stays with its device, whatever screens are chosen for the show, since it may hold a draft.
  const own = useDeviceListStore(({ deviceList }) => deviceList.find((device) => device.sn === chosen)?.sn);
  const snList = [...new Set([...shown, ...(own ? [own] : [])])].filter(canMergeSources);
  const sn = own ?? snList[0];
  if (sn !== chosen) choose(sn);
  // With its last device, the editor has nothing left to edit.
  useEffect(() => {
    if (sn === undefined) editorModeAtom.set(EditorMode.layerEdit);
  }, [sn]);
  if (sn === undefined) return null;
  return (
    <PanelSection
      className="merged-source-editor"
      title={formatMessage({ id: 'mosaic-merged-source-eidt' })}
      tools={
        <>
          {snList.length > 1 && (
            <SelectWithSuffix
              aria-label={formatMessage({ id: 'device-source-list' })}
              value={sn}
              options={snList.map((value) => ({ value, label: findKnownDevice(value)?.deviceName ?? value }))}
              onChange={(value) => value !== sn && leaveEdit(() => choose(String(value)))}
            />
          )}
          <IconButton
            icon={X}
            label={formatMessage({ id: 'common-operation-close' })}
            onClick={() => leaveEdit(() => editorModeAtom.set(EditorMode.layerEdit))}
          />
        </>
      }
    >
      <DeviceMergedSources key={sn} sn={sn} />
    </PanelSection>
  );
}

const NONE: never[] = [];

/** The merged sources of one device, of which one is open. */
function DeviceMergedSources({ sn }: { sn: string }) {
  const formatMessage = useFormatMessage();
  const interfaces = useDeviceSection(sn, DeviceStoreKey.interfaceList) ?? NONE;
  const merged = useMemo(() => listMergedSources(interfaces), [interfaces]);
  /** `workId` is new each time that the operator opens a merged source, so that the editor begins anew. */
  const [{ openId, workId }, open] = useState(() => ({ openId: merged[0]?.mosaicId, workId: 0 }));
  const shown = merged.find(({ mosaicId }) => mosaicId === openId);
  useProjectEnd([sn], () => open({ openId: undefined, workId: workId + 1 }));
  const [known, note] = useState(merged);
  if (known !== merged) {
    note(merged);
    // If another console has dissolved the open one, what was changed here becomes a new one, under whichever number is
    // free then.
    if (!shown && known.some(({ mosaicId }) => mosaicId === openId)) open({ openId: undefined, workId });
  }
  const names = [...merged.map(({ sourceName }) => sourceName), formatMessage({ id: 'mosaic-merged-source-new' })];
  return (
    <>
      <PanelRadio
        tabArray={names}
        clickedIndex={shown ? merged.indexOf(shown) : merged.length}
        onClick={(index) => {
          const next = merged[index];
          if (next !== shown) leaveEdit(() => open({ openId: next?.mosaicId, workId: workId + 1 }));
        }}
      />
      <OneMergedSource
        // The key ends the work on one source before the next opens.
        key={workId}
        sn={sn}
        stored={shown}
        // The operator may have opened another one before the device answered.
        onSaved={(mosaicId) => open((now) => (now.workId === workId ? { openId: mosaicId, workId } : now))}
      />
    </>
  );
}

interface OneMergedSourceProps {
  sn: string;
  stored: MergedSource | undefined;
  onSaved(mosaicId: number | undefined): void;
}

function OneMergedSource({ sn, stored, onSaved }: OneMergedSourceProps) {
  const formatMessage = useFormatMessage();
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  const device = useDeviceSection(sn, DeviceStoreKey.baseInfo);
  const deviceObstacle = useDeviceObstacle(sn);
  const interfaces = useDeviceSection(sn, DeviceStoreKey.interfaceList) ?? NONE;
  const layers = useDeviceSection(sn, DeviceStoreKey.layerList);
  const liveBkgs = useDeviceSection(sn, DeviceStoreKey.liveBkgSourceList);
  const layouts = useMemo(() => listMergedLayouts(description), [description]);
  const [firstLayout, ...otherLayouts] = layouts;
  const fresh =
    firstLayout &&
    (stored ? openMergedSource(stored, [firstLayout, ...otherLayouts], interfaces) : startMergedSource(firstLayout));
  const { draft, isChanged, change, endWork, discard } = useMergedSourceDraft(fresh);
  const [isBusy, setBusy] = useState(false);
  /** The question before a save, and whether the device lacks resources for that. */
  const [question, ask] = useState<{ exceeds: boolean }>();
  const [isDissolving, setDissolving] = useState(false);
  // The question ends with its source, and does not come up again for the next one.
  if (isDissolving && !stored) setDissolving(false);
  const inputs = useMemo(
    () =>
      (device && interfaces.length > 0 ? getDeviceInputGroups(device, 'together') : [])
        .flatMap(({ list }) => list)
        .filter(({ type }) => type !== InterfaceType.MosaicSource),
    [device, interfaces],
  );
  const layout = layouts.find(({ PitId }) => PitId === draft?.layoutId);
  const discardQuestion = useEditGuard(isChanged);
  if (!draft || !layout) return null;

  const slot = getDraftSlot(draft, layout, inputs);
  const taken = interfaces.flatMap(({ interfaceId, general }) =>
    interfaceId === stored?.interfaceId ? [] : general.name,
  );
  // A new source may be reported before the answer to its request, and would then take its own name.
  const flaw = deviceObstacle ?? (isBusy ? undefined : findDraftFlaw(draft, slot, taken));
  const request = toMergedRequest(draft, slot);
  const shownInput = interfaces.find(({ interfaceId }) => interfaceId === draft.cells[draft.active]);
  const source = stored && { sourceId: stored.interfaceId, sourceType: LayerSourceType.splice };
  const isOnAir = source !== undefined && isSourceShownIn(RegionFlag.PGM, source, layers, liveBkgs);
  const dissolveObstacle = isOnAir ? 'mosaic-merged-source-on-air' : deviceObstacle;

  /** Another console may have taken a number since, and would lose what it has saved under it. */
  const numbered = (asked: UnnumberedRequest) =>
    withNumber(asked, listMergedSources(readDeviceInterfaceList(sn)), stored);

  async function send(unnumbered: UnnumberedRequest): Promise<Failure | undefined> {
    const asked = numbered(unnumbered);
    const failure = await saveMergedSource(sn, asked);
    if (failure) return failure;
    toast.success(formatMessage({ id: 'setting-successfully' }));
    if (asked.sources.length > 0) endWork();
    else discard();
    onSaved(asked.sources.length > 0 ? asked.mosaicId : undefined);
    return undefined;
  }

  async function save(): Promise<void> {
    setBusy(true);
    const isSameDevice = lasting(sn);
    try {
      const verdict = await assessMergedSource(sn, numbered(request));
      if (!isSameDevice()) return;
      // A take may have put it on air meanwhile.
      const isOnAirNow =
        source && isSourceShownIn(RegionFlag.PGM, source, readDeviceLayerList(sn), readDeviceLiveBkgSourceList(sn));
      if (verdict === 'exceeds' || (verdict === 'fits' && isOnAirNow)) ask({ exceeds: verdict === 'exceeds' });
      else {
        const failure = verdict === 'fits' ? await send(request) : verdict;
        if (failure) tellRefusal(sn, failure);
      }
    } finally {
      setBusy(false);
    }
  }

  return (
    <div className="merged-source-work">
      <InterfaceSourceList
        sn={sn}
        inputs={draft.type ? inputs.filter(({ type }) => type === draft.type) : inputs}
        chosen={draft.cells}
        onChoose={(input) => {
          const at = draft.cells.indexOf(input.interfaceId);
          change(at < 0 ? withInput(draft, input) : withoutInput(draft, at));
        }}
      />
      <div className="merged-source-middle">
        <fieldset>
          <legend>{formatMessage({ id: 'mosaic-merged-source-temp' })}</legend>
          {layouts.map((one) => (
            <MergedSourceTemplatePicker
              key={one.PitId}
              layoutSpec={{ point: { row: one.Row, col: one.Column } }}
              active={one === layout}
              onClick={() => change(withLayout(draft, one))}
            />
          ))}
        </fieldset>
        <MergedSourceContent
          sn={sn}
          draft={draft}
          slot={slot}
          inputs={inputs}
          onActivate={(active) => change({ ...draft, active })}
          onClear={(cell) => change(withoutInput(draft, cell))}
        />
      </div>
      <div className="merged-source-side attribute-sections">
        <MergedSourceAttr
          draft={draft}
          layout={layout}
          slot={slot}
          inputs={inputs}
          flaw={flaw}
          isBusy={isBusy}
          isChanged={isChanged}
          isStored={stored !== undefined}
          shown={shownInput && { ...shownInput, sn }}
          onChange={change}
          onSave={() => void save()}
          onDissolve={() => setDissolving(true)}
        />
      </div>
      {discardQuestion}
      {question && (
        <ActionDialog titleId="mosaic-merged-source" act={() => send(request)} onClose={() => ask(undefined)}>
          {question.exceeds && <p>{formatMessage({ id: 'mosaic-merged-source-capacity-limit-exceeded' })}</p>}
          {/* A take may put it on air while the operator thinks. */}
          {(isOnAir || !question.exceeds) && <p>{formatMessage({ id: 'mosaic-merged-source-save-on-air' })}</p>}
        </ActionDialog>
      )}
      {isDissolving && stored && (
        <ActionDialog
          titleId="mosaic-merged-source-dissolve"
          okId="mosaic-merged-source-dissolve"
          isDangerous
          obstacle={dissolveObstacle && formatMessage({ id: dissolveObstacle })}
          act={() => send({ ...request, sources: [] })}
          onClose={() => setDissolving(false)}
        >
          <strong>{stored.sourceName}</strong>
          <p>{formatMessage({ id: dissolveObstacle ?? 'mosaic-merged-source-dissolve-confirm' })}</p>
        </ActionDialog>
      )}
    </div>
  );
}
