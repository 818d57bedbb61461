import { type KeyboardEvent, type PointerEvent, useEffect, useRef } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { SelectWithSuffix } from '../../../kit/controls/smallControls';
import { SectionRows } from '../../../kit/form/SectionRows';
import { SettingSection } from '../../../kit/form/SettingSection';
import { useHand } from '../../../kit/form/useHand';
import { useObstacle } from '../../../kit/form/useObstacle';
import { readArrowStep } from '../../../kit/gestures/arrowSteps';
import { getFineThreshold, trackPointerDrag } from '../../../kit/gestures/trackPointerDrag';
import { toast } from '../../../kit/toast/toast';
import { toPictureSource } from '../../device/sources/pictureTabs';
import type { SourceItem } from '../../device/sources/sourceItems';
import { holdsPictures } from '../../device/sources/sourceTabs';
import { PictureType } from '../../foundation/enums/source';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import { FeatureInstruction } from '../../foundation/ui/instructions/FeatureInstruction';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { toSourceKey } from '../../inputs/sources/librarySource';
import { listDeviceSources } from '../../inputs/sources/listDeviceSources';
import { InputListMode } from '../../inputs/sources/sortInputInterfaces';
import { nameLayer } from '../../layers/actions/layerRefs';
import {
  cutCurveSetting,
  cutFillSection,
  cutPlaceSection,
  invertCurve,
  moveCurvePoint,
  resetCutLayer,
  setCutLayerSource,
} from '../../layers/attributes/cutFill';
import type { EditorLayer } from '../../layers/editorTypes';
import { CUT_SHAPES, setCutLayerShape } from '../../layers/gallery/cutShapes';
import { useEditorStore } from '../../layers/layerEditorStore';
import { findCutLayer } from '../../layers/lookups/layerPicture';
import { cutInHandAtom } from '../canvas/canvasHost';

/** Switches the pair of a fill and a cut layer, and sets what shapes the fill. */
export function CutFillSection({ layers }: { layers: readonly EditorLayer[] }) {
  const cut = useEditorStore(({ layerList }) => layers[0] && findCutLayer(layers[0], layerList));
  return (
    <SettingSection
      section={cutFillSection}
      things={layers}
      help={<FeatureInstruction of="cutFill" />}
      onReset={cut && (() => void resetCutLayer(cut))}
    >
      {cut && (
        <>
          <CutInHand sn={cut.sn} id={cut.layerId} />
          <CutSource key={`source ${nameLayer(cut)}`} cut={cut} />
          <SectionRows section={cutPlaceSection} things={[cut]} />
          <CurveField key={nameLayer(cut)} cut={cut} />
        </>
      )}
    </SettingSection>
  );
}

/**
 * Lets the cut be dragged on the canvas while the section is in sight. A folded section stays in the document without
 * any height, so it is watched.
 */
function CutInHand({ sn, id }: DeviceKey) {
  const mark = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const observer = new ResizeObserver(([entry]) =>
      cutInHandAtom.set(entry?.contentRect.width ? { sn, id } : undefined),
    );
    if (mark.current) observer.observe(mark.current);
    return () => {
      observer.disconnect();
      cutInHandAtom.set(undefined);
    };
  }, [sn, id]);
  return <div ref={mark} />;
}

/** Chooses what cuts: an input, a picture of the gallery, or a shape, which is then added to the gallery. */
function CutSource({ cut }: { cut: EditorLayer }) {
  const formatMessage = useFormatMessage();
  const { sn } = cut;
  useDeviceSection(sn, DeviceStoreKey.interfaceList);
  const pictures = useDeviceSection(sn, DeviceStoreKey.pictureList) ?? [];
  const device = readDeviceBaseInfo(sn);
  const inputs = device ? listDeviceSources(device, InputListMode.SLOT) : [];
  const gallery = pictures
    .filter(({ pictureObj }) => pictureObj.type === PictureType.BKG)
    .map((picture) => toPictureSource(sn, picture));
  const sources = [...inputs, ...gallery];
  const toOptions = (group: readonly SourceItem[]) =>
    group.map((source) => ({ value: toSourceKey(source), label: source.name }));
  const shapes = holdsPictures(sn, PictureType.BKG) ? CUT_SHAPES : [];

  async function choose(key: string): Promise<void> {
    const source = sources.find((one) => toSourceKey(one) === key);
    const shape = shapes.find((one) => one === key);
    if (source) void setCutLayerSource(cut, source);
    const reason = shape && (await setCutLayerShape(cut, shape));
    if (reason) toast.error(reason);
  }

  const label = formatMessage({ id: 'editor-cut-source' });
  const obstacle = useObstacle(cutPlaceSection.setting, cut);
  const groups = [
    { label: formatMessage({ id: 'editor-cut-source-input-source' }), options: toOptions(inputs) },
    { label: formatMessage({ id: 'editor-cut-source-gallery' }), options: toOptions(gallery) },
    {
      label: formatMessage({ id: 'editor-cut-source-default-icon' }),
      title: formatMessage({ id: 'editor-cut-source-default-tip' }),
      options: shapes.map((shape) => ({ value: shape as string, label: formatMessage({ id: shape }) })),
    },
  ];
  return (
    <div className="fenn-field-row" data-kind="select">
      <span className="fenn-field-label">{label}</span>
      <SelectWithSuffix
        aria-label={label}
        value={sources.map(toSourceKey).find((key) => key === toSourceKey(cut.source.general))}
        disabled={obstacle !== undefined}
        options={groups.filter(({ options }) => options.length > 0)}
        onChange={choose}
      />
    </div>
  );
}

const MOST_LEVEL = 255;
const ENDS = ['start', 'end'] as const;

/** From the brightness of the cut, below, to the opacity of the fill, at the side. */
function CurveField({ cut }: { cut: EditorLayer }) {
  const formatMessage = useFormatMessage();
  const hand = useHand(cutCurveSetting, [cut]);
  const field = useRef<SVGSVGElement>(null);
  const stop = useRef<() => void>(undefined);
  useEffect(() => () => stop.current?.(), []);
  const { start, end } = cut.cutFill.curve;
  const isDisabled = cutCurveSetting.findObstacle(cut) !== undefined;

  function drag({ nativeEvent }: PointerEvent, name: (typeof ENDS)[number]): void {
    const box = field.current?.getBoundingClientRect();
    if (!box || isDisabled || nativeEvent.button !== 0) return;
    nativeEvent.preventDefault();
    stop.current = trackPointerDrag(
      nativeEvent,
      {
        onMove({ clientX, clientY }) {
          const x = ((clientX - box.left) / box.width) * MOST_LEVEL;
          const y = (1 - (clientY - box.top) / box.height) * MOST_LEVEL;
          // What the operator no longer holds must not go on with the next value.
          if (!hand.move((cutFill) => moveCurvePoint(cutFill, name, x, y))) stop.current?.();
        },
        onDrop: () => hand.release(),
        onCancel: hand.cancel,
      },
      getFineThreshold(nativeEvent),
    );
  }

  function step(event: KeyboardEvent, name: (typeof ENDS)[number]): void {
    const by = readArrowStep(event);
    if (isDisabled || !by) return;
    event.preventDefault();
    event.stopPropagation();
    hand.move((cutFill) => {
      const point = cutFill.curve[name];
      return moveCurvePoint(cutFill, name, point.x + by.x, point.y - by.y);
    });
    hand.release(true);
  }

  return (
    <div className="curve-field" data-disabled={isDisabled}>
      <span className="quiet">{formatMessage({ id: 'editor-curve-title' })}</span>
      <svg
        ref={field}
        viewBox={`0 0 ${MOST_LEVEL} ${MOST_LEVEL}`}
        role="img"
        aria-label={`${formatMessage({ id: 'editor-curve-canvas-In' })} ${start.x}–${end.x}, ${formatMessage({ id: 'editor-curve-canvas-out' })} ${start.y}–${end.y}`}
      >
        <polyline
          points={[
            `0,${MOST_LEVEL - start.y}`,
            `${start.x},${MOST_LEVEL - start.y}`,
            `${end.x},${MOST_LEVEL - end.y}`,
            `${MOST_LEVEL},${MOST_LEVEL - end.y}`,
          ].join(' ')}
        />
        {ENDS.map((name) => {
          const { x, y } = cut.cutFill.curve[name];
          return (
            <circle
              key={name}
              data-end={name}
              cx={x}
              cy={MOST_LEVEL - y}
              r={9}
              role="slider"
              aria-label={formatMessage({ id: 'editor-curve-title' })}
              aria-valuenow={y}
              tabIndex={isDisabled ? -1 : 0}
              onKeyDown={(event) => step(event, name)}
              onPointerDown={(event) => drag(event, name)}
            />
          );
        })}
      </svg>
      <KitButton size="small" disabled={isDisabled} onClick={() => void cutCurveSetting.set([cut], invertCurve)}>
        {formatMessage({ id: 'layer-cut-invert' })}
      </KitButton>
    </div>
  );
}
