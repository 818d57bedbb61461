import { useEffect, useMemo, useState } from 'react';
import { newestOnly } from '../../../common/newestOnly';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { SettingSection } from '../../../kit/form/SettingSection';
import type { Field, Option } from '../../../kit/form/section';
import { type Draft, type DraftSection, useDraft } from '../../../kit/form/useDraft';
import { withoutChange } from '../../../kit/form/withoutChange';
import { isSuccess } from '../../api/client/serviceReply';
import { getNodeMvrCard } from '../../api/endpoints/nodeCards';
import { listCardConnectors } from '../../device/connectors/cardConnectors';
import { retryUntilDone } from '../../device/core/Retry';
import { readAgain } from '../../device/reports/readReport';
import { untilAnswered } from '../../device/reread/drawnAhead';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { keepDrafts } from '../../device/settings/keepDrafts';
import { useDeviceObstacle } from '../../device/settings/useDeviceObstacle';
import { getMvrResolutionList, getMvrTimingSupport, toResolutionOptions } from '../../device/timing/mvrResolutions';
import { findResolutionEntry } from '../../device/timing/resolutions';
import { SUBCARD_ONLINE_VALUES, SubcardType } from '../../foundation/enums/cards';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceSubcardList } from '../../foundation/stores/readDeviceSections';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { applyMvrCardChoice, type MvrCardChoice, toRate } from './mvrCardSettings';

const NODE_ID = 1;
const LAYER_ACTIONS = ['mvr-action-fill', 'mvr-action-keep-shape'] as const satisfies readonly MessageId[];

/** Finds the multiviewer card in a slot, or the first one of the device, while it is there and works. */
export const findMvrCard = (sn: string, slot?: number) =>
  readDeviceSubcardList(sn).find(
    ({ cardType, online, slotId }) =>
      cardType === SubcardType.MVR && SUBCARD_ONLINE_VALUES.includes(online) && (slot ?? slotId) === slotId,
  );

interface MvrCardSectionProps {
  sn: string;
  /** The slot of the card. A device may have several cards, and the first one counts where no slot is known. */
  slot: number | undefined;
}

/** The settings of a multiviewer card. Draws nothing when there is no such card. */
export function MvrCardSection({ sn, slot }: MvrCardSectionProps) {
  useDeviceSection(sn, DeviceStoreKey.subcardList);
  const interfaces = useDeviceSection(sn, DeviceStoreKey.interfaceList);
  const card = findMvrCard(sn, slot);
  const first = card && listCardConnectors(interfaces, card)[0];
  // The key begins the form anew for another card, so that no late answer of one reaches the other.
  return first && <CardForm key={`${sn} ${card.slotId}`} connector={{ ...first, sn }} mode={card.mode ?? 0} />;
}

/** Keeps what was edited beside what another console has set meanwhile. A frame rate stays with its resolution. */
function keepEdits(stored: MvrCardChoice, edited: MvrCardChoice, before: MvrCardChoice): MvrCardChoice {
  const { resolution, rate } = edited;
  const isTimed = resolution !== before.resolution || rate !== before.rate;
  return { ...withoutChange(stored, edited, before), ...(isTimed && { resolution, rate }) };
}

const left = keepDrafts<MvrCardChoice>();

function CardForm({ connector, mode }: { connector: DeviceInterface; mode: number }) {
  const formatMessage = useFormatMessage();
  const { sn, slotId, modelId: cardModelId, auxiliaryInfo, presetThumbTiming, presetTiming } = connector;
  const device = useDeviceSection(sn, DeviceStoreKey.baseInfo);
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  const obstacle = useDeviceObstacle(sn);
  const workMode = device?.mode?.workMode;
  const modelId = device?.modelId;
  /** What the card has told, once it was asked. One that does not tell its aspect ratio can still be given a timing. */
  const [told, setTold] = useState<{ aspectRatio?: number }>();
  const [readings] = useState(newestOnly);

  /** Reads the card. Gives false when it has not answered. */
  async function load(): Promise<boolean> {
    const isNewest = readings.begin();
    await untilAnswered([sn]);
    const reply = await getNodeMvrCard({ slotId, nodeId: NODE_ID, modelId: cardModelId }, { sn });
    if (!isNewest()) return true;
    setTold((known) => (isSuccess(reply) ? { aspectRatio: reply.data?.aspectRatio ?? 0 } : (known ?? {})));
    // A refusal may mean that the card is gone, and that the report of this got lost.
    if (!isSuccess(reply) && !reply.isUnanswered) readAgain(sn, DeviceStoreKey.subcardList);
    return isSuccess(reply) || !reply.isUnanswered;
  }
  // The card is read again when its mode changes, as another console has then set it.
  useEffect(() => retryUntilDone(load), [cardModelId, mode, obstacle]);
  const aspectRatio = told?.aspectRatio;

  const { card, entries, support } = useMemo(() => {
    const card = { modelId: cardModelId, connectors: [{ auxiliaryInfo }] };
    const mode = workMode === undefined ? undefined : { mode: { workMode } };
    const supported = getMvrTimingSupport(description, card, modelId);
    const { mvrResolution: fixed } = supported;
    const offered = getMvrResolutionList(description, mode, undefined, card);
    const isFixed = (entry: { width: number; height: number }) =>
      entry.width === fixed?.width && entry.height === fixed.height;
    return { card, support: supported, entries: fixed ? offered.filter(isFixed) : offered };
  }, [cardModelId, auxiliaryInfo, workMode, modelId, description]);

  const stored = useMemo(
    (): MvrCardChoice => ({
      resolution:
        (findResolutionEntry(presetThumbTiming, entries, false) ?? findResolutionEntry(presetThumbTiming, entries))
          ?.key ?? '',
      rate: toRate(presetThumbTiming),
      mode,
      layerAction: aspectRatio,
    }),
    [presetThumbTiming, entries, mode, aspectRatio],
  );

  const table = useMemo((): DraftSection<MvrCardChoice> => {
    const options = toResolutionOptions(entries);
    const findRates = (key: string) => options.find(({ value }) => value === key)?.rates ?? [];
    const findObstacle = () => obstacle;
    type CardField = Field<Draft<MvrCardChoice>, MvrCardChoice>;
    const toOptions = (list: readonly { label: string; value: string }[]): Option[] =>
      list.map(({ label, value }) => ({ value, labelId: label }));
    const timing: CardField[] = [
      {
        kind: 'select',
        path: 'resolution',
        labelId: 'device-attribute-resolution',
        findObstacle,
        options: () => toOptions(options),
        // The fastest rate of the new resolution replaces a rate that it lacks.
        complete(choice) {
          const rates = findRates(choice.resolution).map(({ value }) => value);
          return { ...choice, rate: rates.includes(choice.rate) ? choice.rate : (rates.at(-1) ?? choice.rate) };
        },
      },
      {
        kind: 'select',
        path: 'rate',
        labelId: 'device-attribute-hz',
        findObstacle,
        options: ({ value }) => toOptions(findRates(value.resolution)),
      },
    ];
    const modes = support.workModes ?? [];
    return {
      titleId: 'mvr-attr-title',
      fields: [
        ...(support.timingSupport ? timing : []),
        ...(modes.length > 1
          ? [
              {
                kind: 'select',
                path: 'mode',
                labelId: 'mvr-work-mode',
                findObstacle,
                options: () =>
                  modes.map(({ Value: value }) => ({
                    value,
                    labelId: formatMessage({ id: 'mvr-work-mode-name' }, { number: value + 1 }),
                  })),
              } satisfies CardField,
            ]
          : []),
        ...(support.mvrActionSupport && aspectRatio !== undefined
          ? [
              {
                kind: 'select',
                path: 'layerAction',
                labelId: 'mvr-action',
                findObstacle,
                options: () => LAYER_ACTIONS.map((labelId, value) => ({ value, labelId })),
              } satisfies CardField,
            ]
          : []),
      ],
    };
  }, [entries, support, obstacle, aspectRatio, formatMessage]);

  const draft = useDraft(stored, `${sn} ${slotId} ${cardModelId}`, {
    keepEdits,
    left,
    async apply(choice) {
      const target = { sn, slotId, modelId: card.modelId, entries, timing: presetTiming };
      const isDone = await applyMvrCardChoice(target, stored, choice);
      // After a refusal a part of the change may have been taken, so the card is read in any case.
      await load();
      return isDone;
    },
  });
  if (!description || !told || table.fields.length === 0) return null;

  async function apply(): Promise<void> {
    if (!(await draft.apply())) draft.reset();
  }
  return (
    <SettingSection section={draft.toSection(table)} things={draft.things}>
      <KitButton
        type="primary"
        data-mvr="apply"
        disabled={!draft.isChanged || obstacle !== undefined}
        title={obstacle && formatMessage({ id: obstacle })}
        loading={draft.isApplying}
        onClick={() => void apply()}
      >
        {formatMessage({ id: 'common-action-apply' })}
      </KitButton>
    </SettingSection>
  );
}
