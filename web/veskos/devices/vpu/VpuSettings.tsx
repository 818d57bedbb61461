/*
 * Shows the loans between cards and lets the operator add or end one. The list and the form are
 * drawn from the stored device sections; while the loans are unknown, a view that fetches them
 * stands in for both. Adding and ending each build a `Question`, which holds the change and the
 * screens it touches. Without such screens the change is saved at once, otherwise only after a
 * dialog, and both ways end in `save`.
 */
import { Alert } from 'antd';
import { useCallback, useContext, useEffect, useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { SelectWithSuffix, StateMark } from '../../../kit/controls/smallControls';
import { toast } from '../../../kit/toast/toast';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { describeRefusal, tellRefusal } from '../../api/changes/tellRefusal';
import type { Failure } from '../../api/client/serviceReply';
import { getSubcardDisplayName } from '../../device/cards/describedCardNames';
import { useDeviceObstacle } from '../../device/settings/useDeviceObstacle';
import { SUBCARD_ONLINE_VALUES } from '../../foundation/enums/cards';
import { LocaleContext } from '../../foundation/instances/localeContext';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { FeatureInstruction } from '../../foundation/ui/instructions/FeatureInstruction';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { RetryAlert } from '../../foundation/ui/RetryAlert';
import { isScreenOnAir } from '../../screens/air/isScreenOnAir';
import {
  type BorrowPair,
  changeLoans,
  fetchScreenResourceData,
  fetchVPUBorrowRelations,
  getMotherCardScreens,
  listMotherCards,
  listScreensInNeed,
  toBorrowPairs,
} from './vpuLoans';
import './vpuSettings.css';

interface Question {
  textId: MessageId;
  /**
   * The card that the dialog names: the lender of a new loan, but the borrower when a loan ends.
   */
  slotId: number;
  /** The screens that the change touches. */
  screens: readonly ScreenRecord[];
  /**
   * Takes the whole list of loans and returns the whole new one. `changeLoans` gets the function
   * itself, so it should work on the list it is given and not on the pairs drawn on the page.
   */
  change(pairs: BorrowPair[]): BorrowPair[];
}

/**
 * Two slots identify a loan. `isValid` is left out, as a pair that comes from the form does not
 * carry it, and object identity would not do for the same reason.
 */
const isSamePair = (a: BorrowPair, b: BorrowPair) =>
  a.borrowInSlotId === b.borrowInSlotId && a.borrowOutSlotId === b.borrowOutSlotId;

const listNames = (screens: readonly ScreenRecord[]) => screens.map(({ name }) => name).join(', ');

/** The tab that says which output cards lend their layer resources to another, with the form for a new loan. */
export function VpuSettings({ sn }: { sn: string }) {
  const formatMessage = useFormatMessage();
  const { locale } = useContext(LocaleContext);
  // Undefined means that the loans are not known, and an empty list that there are none. The view
  // checks for this before it looks at the number of pairs.
  const relations = useDeviceSection(sn, DeviceStoreKey.vpu)?.relations;
  const allCards = useDeviceSection(sn, DeviceStoreKey.subcardList) ?? [];
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  const [question, setQuestion] = useState<Question>();
  // Covers the saving without a dialog and the read before a loan ends. A save from the dialog
  // does not set it.
  const [isSaving, setSaving] = useState(false);

  const pairs = toBorrowPairs(relations);
  const nameOf = (slotId: number) =>
    getSubcardDisplayName(
      allCards.find((card) => card.slotId === slotId),
      description,
      locale,
    );
  const obstacleId = useDeviceObstacle(sn);
  const obstacle = obstacleId && formatMessage({ id: obstacleId });

  // Returns the failure instead of telling it, because the callers differ: the dialog receives it
  // through `act`, while `ask` tells it with `tellRefusal`.
  async function save(change: Question['change']): Promise<Failure | undefined> {
    const failure = await changeLoans(sn, change);
    if (!failure) toast.success(formatMessage({ id: 'operate-success' }));
    return failure;
  }

  /** Asks the operator before a change, but only where it touches screens. */
  async function ask(wanted: Question): Promise<void> {
    if (wanted.screens.length > 0) {
      // The promise of `ask` resolves here before the operator has answered, so its end does not
      // mean that anything was saved.
      setQuestion(wanted);
      return;
    }
    setSaving(true);
    const failure = await save(wanted.change);
    setSaving(false);
    if (failure) tellRefusal(sn, failure);
  }

  const lend = (pair: BorrowPair) =>
    ask({
      textId: 'vpu-borrow-in-screen-exists-confirm',
      slotId: pair.borrowOutSlotId,
      screens: getMotherCardScreens(sn, pair.borrowOutSlotId),
      // An equal pair is taken out before the new one is added, so lending the same way twice
      // still leaves one entry.
      change: (all) => [...all.filter((one) => !isSamePair(one, pair)), pair],
    });

  // Which screens need the loan can only be told from the resources in use, so these are fetched
  // first. If that fails, nothing is asked or changed, since the loan might be in use.
  async function end(pair: BorrowPair): Promise<void> {
    setSaving(true);
    const resources = await fetchScreenResourceData(sn);
    setSaving(false);
    // The reply is either the resources or a failure, and the `code` field tells them apart.
    if ('code' in resources) {
      tellRefusal(sn, resources);
      return;
    }
    await ask({
      textId: 'vpu-unborrow-resource-used-confirm',
      slotId: pair.borrowInSlotId,
      screens: listScreensInNeed(sn, pair.borrowInSlotId, resources),
      // Only the pair with both slots equal goes. Other loans to the same borrower stay.
      change: (all) => all.filter((one) => !isSamePair(one, pair)),
    });
  }

  // Screens on air make the dialog a dangerous one and are named in an error alert. The rest are
  // listed quietly, and no screen appears in both lists.
  const onAir = question?.screens.filter(isScreenOnAir) ?? [];
  const offAir = question?.screens.filter((screen) => !onAir.includes(screen)) ?? [];
  return (
    <section className="vpu-settings" aria-label={formatMessage({ id: 'vpu-setting' })}>
      <h2 className="group-title">
        {formatMessage({ id: 'vpu-setting' })} <FeatureInstruction of="vpu" />
      </h2>
      {!relations ? (
        <UnknownLoans key={sn} sn={sn} />
      ) : pairs.length === 0 ? (
        <p className="no-rows">{formatMessage({ id: 'vpu-no-loans' })}</p>
      ) : (
        <ul>
          {pairs.map((pair) => (
            <li
              key={`${pair.borrowOutSlotId}-${pair.borrowInSlotId}`}
              className="tile"
              data-lender={pair.borrowOutSlotId}
            >
              <span className="loan">
                {formatMessage(
                  { id: 'vpu-loan' },
                  { lender: nameOf(pair.borrowOutSlotId), borrower: nameOf(pair.borrowInSlotId) },
                )}
              </span>
              <StateMark tone={pair.isValid ? 'good' : 'attention'}>
                {formatMessage({ id: pair.isValid ? 'normal-load' : 'vpu-loan-broken' })}
              </StateMark>
              <KitButton disabled={isSaving || Boolean(obstacle)} title={obstacle} onClick={() => void end(pair)}>
                {formatMessage({ id: 'vpu-end-loan' })}
              </KitButton>
            </li>
          ))}
        </ul>
      )}
      {relations && (
        <LoanForm
          options={listMotherCards(allCards)
            .filter(({ online }) => SUBCARD_ONLINE_VALUES.includes(online))
            .map(({ slotId }) => ({ value: slotId, label: nameOf(slotId) }))}
          pairs={pairs}
          isSaving={isSaving}
          obstacle={obstacle}
          onLend={lend}
        />
      )}
      {question && (
        <ActionDialog
          titleId="common-header-tips"
          isDangerous={onAir.length > 0}
          act={() => save(question.change)}
          onClose={() => setQuestion(undefined)}
        >
          <p>{formatMessage({ id: question.textId }, { cardNames: nameOf(question.slotId) })}</p>
          {offAir.length > 0 && <p className="quiet">{listNames(offAir)}</p>}
          {onAir.length > 0 && (
            <Alert type="error" showIcon title={formatMessage({ id: 'vpu-on-air' }, { names: listNames(onAir) })} />
          )}
        </ActionDialog>
      )}
    </section>
  );
}

/** The view in place of the loans until the device has told them. Without them none can be changed either. */
function UnknownLoans({ sn }: { sn: string }) {
  const formatMessage = useFormatMessage();
  // The parent gives this view the serial number as its key, so a failure of one device is not
  // carried over to the next.
  const [failure, setFailure] = useState<Failure>();
  // Success sets undefined, so the view goes back to the loading text until the parent sees the
  // loans and replaces it. During a retry the old failure stays visible. `void` keeps the promise
  // from being returned to the effect, which would take it for a cleanup function.
  const load = useCallback(() => void fetchVPUBorrowRelations(sn).then(setFailure), [sn]);
  useEffect(load, [load]);
  if (!failure) return <p className="no-rows">{formatMessage({ id: 'loading' })}</p>;
  return (
    <RetryAlert
      title={formatMessage({ id: 'vpu-loans-failed' })}
      description={describeRefusal(failure)}
      onRetry={load}
    />
  );
}

interface LoanFormProps {
  options: { value: number; label: string }[];
  pairs: readonly BorrowPair[];
  isSaving: boolean;
  obstacle: string | undefined;
  onLend(pair: BorrowPair): Promise<void>;
}

/** The form for a new loan. A card that lends cannot borrow, and lends to one card only. */
function LoanForm({ options, pairs, isSaving, obstacle, onLend }: LoanFormProps) {
  const formatMessage = useFormatMessage();
  // Both fields hold what was last picked, even when it is no longer offered. What counts for the
  // view and the submission is the checked value from `pick`.
  const [borrowOutSlotId, setLender] = useState<number>();
  const [borrowInSlotId, setBorrower] = useState<number>();
  const isLending = (slotId: number) => pairs.some((pair) => pair.borrowOutSlotId === slotId);
  const isBorrowing = (slotId: number) => pairs.some((pair) => pair.borrowInSlotId === slotId);
  // A card that already borrows cannot become a lender, but it may borrow again. With cards 1 to 4
  // and a loan from 1 to 2, the lenders are 3 and 4 and the borrowers 2, 3 and 4. Picking 3 as the
  // lender then takes it out of the borrowers.
  const lenders = options.filter(({ value }) => !isLending(value) && !isBorrowing(value) && value !== borrowInSlotId);
  const borrowers = options.filter(({ value }) => !isLending(value) && value !== borrowOutSlotId);
  // Drops a choice that has stopped being offered. Once a loan from 3 to 2 is stored, 3 is no
  // longer among the lenders and that field turns empty, while 2 stays chosen as the borrower.
  const pick = (slotId: number | undefined, offered: typeof options) =>
    offered.some(({ value }) => value === slotId) ? slotId : undefined;
  const lender = pick(borrowOutSlotId, lenders);
  const borrower = pick(borrowInSlotId, borrowers);
  const choice = (
    id: string,
    textId: MessageId,
    value: number | undefined,
    offered: typeof options,
    set: typeof setLender,
  ) => (
    <label htmlFor={id}>
      {formatMessage({ id: textId })}
      <SelectWithSuffix<number>
        id={id}
        value={value}
        options={offered}
        onChange={set}
        notFoundContent={formatMessage({ id: 'vpu-no-cards' })}
      />
    </label>
  );
  return (
    <form
      className="tile"
      onSubmit={(event) => {
        // Otherwise the browser would submit the form itself and load the page anew.
        event.preventDefault();
        // Compared with undefined rather than tested for truth, so that a slot with the number 0
        // would count as chosen.
        if (lender === undefined || borrower === undefined) return;
        void onLend({ borrowInSlotId: borrower, borrowOutSlotId: lender });
      }}
    >
      {choice('vpu-lender', 'vpu-lender', lender, lenders, setLender)}
      {choice('vpu-borrower', 'vpu-borrower', borrower, borrowers, setBorrower)}
      <KitButton
        type="primary"
        htmlType="submit"
        loading={isSaving}
        disabled={Boolean(obstacle) || lender === undefined || borrower === undefined}
        title={obstacle}
      >
        {formatMessage({ id: 'vpu-lend' })}
      </KitButton>
    </form>
  );
}
