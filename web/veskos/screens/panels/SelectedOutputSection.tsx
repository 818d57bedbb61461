import { useEffect } from 'react';
import type { Rectangle } from '../../../common/geometry/shapes';
import { hasPart } from '../../../common/isEqual';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { SettingSection } from '../../../kit/form/SettingSection';
import type { Field } from '../../../kit/form/section';
import { type Draft, type DraftSection, useDraft } from '../../../kit/form/useDraft';
import { keepDrafts } from '../../device/settings/keepDrafts';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import type { MessageId } from '../../foundation/messages/lookup';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { outputPreviewAtom } from '../editor/outputPreview';
import { useEditFacts } from '../editor/useEditFacts';
import type { ScreenOutput } from '../mosaic/changeOutputs';
import { cropOutput, toCropChange } from '../mosaic/cropOutput';
import { findEditObstacle } from '../mosaic/findEditObstacle';
import { outputPositionSection } from '../settings/outputPosition';
import { useScreenStore } from '../stores/screenStore';

/** The smallest part of an output that can be shown. A smaller one would be hard to find on the wall. */
const MIN_LENGTH_PX = 64;

/** Where the selected output lies on the screen, and which part of its frame it shows. */
export function SelectedOutputSection({ screen }: { screen: ScreenRecord }) {
  const formatMessage = useFormatMessage();
  const selected = useScreenStore((state) => state.selectInterfaces);
  const preview = useAtomValue(outputPreviewAtom);
  useEditFacts();
  const [output, ...others] = selected;
  if (!output || others.length > 0) {
    const hint = screen.mosaic.outputs.length > 0 ? 'screen-attribute-interface-tips' : 'screen-empty-not-add-output';
    return (
      <section>
        <h3 className="group-title">{formatMessage({ id: 'screen-output-place' })}</h3>
        <p className="hint">{formatMessage({ id: output ? 'screen-output-select-one' : hint })}</p>
      </section>
    );
  }
  const shown = preview?.guid === screen.guid ? preview.change([output]) : selected;
  return (
    <>
      <SettingSection section={outputPositionSection} things={shown} />
      {/* What was typed for one output must never be applied to the next. */}
      <AoiForm key={bottomInterfaceKey(output)} screen={screen} output={output} />
    </>
  );
}

interface Aoi extends Rectangle {
  originWidth: number;
  originHeight: number;
}

const left = keepDrafts<Aoi>();

/** Gives what the form shows of an output. One without a frame size of its own is as large as what it shows. */
export const toAoiFormValues = ({ crop, pos }: Pick<ScreenOutput, 'crop' | 'pos'>): Aoi => ({
  x: crop.x,
  y: crop.y,
  width: crop.width,
  height: crop.height,
  originWidth: pos.width || crop.width,
  originHeight: pos.height || crop.height,
});

const AXES = [
  ['x', 'width', 'originWidth', 'aoi-x', 'aoi-w'],
  ['y', 'height', 'originHeight', 'aoi-y', 'aoi-h'],
] as const;

const cornerField = ([at, length, origin, labelId]: (typeof AXES)[number]): Field<Draft<Aoi>, Aoi, MessageId> => ({
  kind: 'number',
  path: at,
  labelId,
  isExact: true,
  range: (aoi) => ({ min: 0, max: Math.max(0, aoi[origin] - MIN_LENGTH_PX) }),
  complete: (aoi) => ({ ...aoi, [length]: Math.min(aoi[length], aoi[origin] - aoi[at]) }),
});

const lengthField = ([at, length, origin, , labelId]: (typeof AXES)[number]): Field<Draft<Aoi>, Aoi, MessageId> => ({
  kind: 'number',
  path: length,
  labelId,
  isExact: true,
  range: (aoi) => ({ min: Math.min(MIN_LENGTH_PX, aoi[origin]), max: aoi[origin] - aoi[at] }),
});

const AOI_TABLE: DraftSection<Aoi, MessageId> = {
  titleId: 'AOI-setting',
  fields: [...AXES.map(cornerField), ...AXES.map(lengthField)],
};

/** The form for the part that an output shows. While it is changed, the screen's view draws what Apply would do. */
function AoiForm({ screen, output }: { screen: ScreenRecord; output: ScreenOutput }) {
  const formatMessage = useFormatMessage();
  const { guid } = screen;
  const obstacle = findEditObstacle(screen);
  const draft = useDraft(toAoiFormValues(output), bottomInterfaceKey(output), {
    apply: ({ x, y, width, height }) => cropOutput({ guid, output, crop: { x, y, width, height } }),
    // The rectangle stays as it was typed, but not in a frame of another size, which it may not fit.
    keepEdits: (now, edited, { originWidth, originHeight }) =>
      hasPart(now, { originWidth, originHeight }) ? edited : now,
    left,
  });
  const { value, isChanged } = draft;
  useEffect(() => {
    if (!isChanged) return undefined;
    const { x, y, width, height } = value;
    outputPreviewAtom.set({ guid, change: toCropChange({ output, crop: { x, y, width, height } }) });
    return () => outputPreviewAtom.set(undefined);
  }, [value, isChanged, guid, output]);

  return (
    <SettingSection section={draft.toSection(AOI_TABLE)} things={draft.things}>
      <KitButton
        type="primary"
        title={obstacle}
        disabled={!isChanged || draft.isFlawed || obstacle !== undefined}
        loading={draft.isApplying}
        onClick={() => void draft.apply()}
      >
        {formatMessage({ id: 'common-action-apply' })}
      </KitButton>
    </SettingSection>
  );
}
