import { useEffect, useMemo, useRef, useState } from 'react';
import { newestOnly } from '../../../common/newestOnly';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { SettingSection } from '../../../kit/form/SettingSection';
import type { Field, Option } from '../../../kit/form/section';
import { type Draft, type DraftSection, useDraft } from '../../../kit/form/useDraft';
import { isSuccess } from '../../api/client/serviceReply';
import { getNodeMvrCard } from '../../api/endpoints/nodeCards';
import { findCardAt, listCardConnectors } from '../../device/connectors/cardConnectors';
import { retryUntilDone } from '../../device/core/Retry';
import { untilAnswered } from '../../device/reread/drawnAhead';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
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
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  const obstacle = useDeviceObstacle(sn);
  const card = findMvrCard(sn, slot);
  const first = card && listCardConnectors(interfaces, card)[0];
  const [stored, setStored] = useState<{ sn: string; slotId: number; aspectRatio?: number }>();
  const [readings] = useState(newestOnly);
  const cardInView = useRef<string>(undefined);
  const { slotId, modelId, mode } = card ?? {};
  const cardName = `${sn} ${slotId}`;

  /** Reads the card. Gives false when it has not answered. */
  const load = async (): Promise<boolean> => {
    // What was applied to a card may be answered when the operator has turned to another one.
    if (slotId === undefined || modelId === undefined || cardInView.current !== cardName) return true;
    const isNewest = readings.begin();
    await untilAnswered([sn]);
    const reply = await getNodeMvrCard({ slotId, nodeId: NODE_ID, modelId }, { sn });
    // The operator may have turned to another card meanwhile, which has been read since.
    if (!isNewest()) return true;
    // A card that does not tell how its windows treat a source can still be given a timing.
    if (isSuccess(reply)) setStored({ sn, slotId, aspectRatio: reply.data?.aspectRatio ?? 0 });
    else setStored((known) => (known?.sn === sn && known.slotId === slotId ? known : { sn, slotId }));
    return isSuccess(reply) || !reply.isUnanswered;
  };
  // The card is read again when its mode changes, as another console has then set it.
  useEffect(() => {
    cardInView.current = cardName;
    return retryUntilDone(load);
  }, [cardName, modelId, mode, obstacle]);

  const isRead = stored?.sn === sn && stored.slotId === slotId;
  if (!card || !first || !description || !isRead) return null;
  return <CardForm sn={sn} connector={{ ...first, sn }} aspectRatio={stored.aspectRatio} onApplied={load} />;
}

interface CardFormProps {
  sn: string;
  connector: DeviceInterface;
  aspectRatio: number | undefined;
  onApplied(): Promise<unknown>;
}

function CardForm({ sn, connector, aspectRatio, onApplied }: CardFormProps) {
  const formatMessage = useFormatMessage();
  const device = useDeviceSection(sn, DeviceStoreKey.baseInfo);
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  const { slotId, modelId: cardModelId, auxiliaryInfo, presetThumbTiming, presetTiming } = connector;
  const workMode = device?.mode?.workMode;
  const modelId = device?.modelId;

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

  const mode = findCardAt(useDeviceSection(sn, DeviceStoreKey.subcardList), connector)?.mode ?? 0;
  const stored = useMemo(
    (): MvrCardChoice => ({
      resolution:
        (findResolutionEntry(presetThumbTiming, entries, false) ?? findResolutionEntry(presetThumbTiming, entries))
          ?.key ?? '',
      rate: toRate(presetThumbTiming),
      mode,
      layerAction: aspectRatio ?? 0,
    }),
    [presetThumbTiming, entries, mode, aspectRatio],
  );

  const obstacle = useDeviceObstacle(sn);
  const table = useMemo((): DraftSection<MvrCardChoice> => {
    const options = toResolutionOptions(entries);
    const findRates = (key: string) => options.find(({ value }) => value === key)?.rates ?? [];
    const findObstacle = () => obstacle;
    type CardField = Field<Draft<MvrCardChoice>, MvrCardChoice>;
    const toOptions = (list: readonly { label: string; value: string }[]): Option[] =>
      list.map(({ label, value }) => ({ value, labelId: label }));
    const timing: CardField[] = [
      {
        ...{ kind: 'select', path: 'resolution', labelId: 'device-attribute-resolution', findObstacle },
        options: () => toOptions(options),
        // The fastest rate of the new resolution replaces a rate that it lacks.
        complete(choice) {
          const rates = findRates(choice.resolution).map(({ value }) => value);
          return { ...choice, rate: rates.includes(choice.rate) ? choice.rate : (rates.at(-1) ?? choice.rate) };
        },
      },
      {
        ...{ kind: 'select', path: 'rate', labelId: 'device-attribute-hz', findObstacle },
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
                ...{ kind: 'select', path: 'mode', labelId: 'mvr-work-mode', findObstacle },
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
                ...{ kind: 'select', path: 'layerAction', labelId: 'mvr-action', findObstacle },
                options: () => LAYER_ACTIONS.map((labelId, value) => ({ value, labelId })),
              } satisfies CardField,
            ]
          : []),
      ],
    };
  }, [entries, support, obstacle, aspectRatio, formatMessage]);

  const draft = useDraft(stored, `${sn} ${slotId}`, {
    async apply(choice) {
      const target = { sn, slotId, modelId: card.modelId, entries, timing: presetTiming };
      const isDone = await applyMvrCardChoice(target, stored, choice);
      // After a refusal a part of the change may have been taken, so the card is read in any case.
      await onApplied();
      return isDone;
    },
  });
  if (table.fields.length === 0) return null;

  /** Applies the choice. A refused one is taken back in the form. */
  async function apply(): Promise<void> {
    if (!(await draft.apply())) void draft.setting.set(draft.things, () => stored);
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
