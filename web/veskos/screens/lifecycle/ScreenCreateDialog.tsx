import { Checkbox, Radio } from 'antd';
import { useEffect, useState } from 'react';
import { useNavigate } from 'react-router';
import { useShallow } from 'zustand/react/shallow';
import { toggleEntry } from '../../../common/toggleEntry';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useLedScreenStore } from '../../api/stores/ledScreenStore';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { ROUTES } from '../../foundation/config/routes';
import type { ModelId } from '../../foundation/enums/device';
import { ScreenType } from '../../foundation/enums/screen';
import { colon } from '../../foundation/messages/colon';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { NAME_MAX_BYTES, TextField } from '../../foundation/ui/TextField';
import { CONNECTOR_SCREEN_TYPES } from '../allocation/connectors';
import { formatScreenType } from '../list/describeScreen';
import { type ScreenEditInfo, type ScreenKind, useScreenStore } from '../stores/screenStore';
import { findScreensSharingInterfaces, listLeavingOutputs } from './findScreensSharingInterfaces';
import { listDeviceChoices, listScreenChoices, type MemberChoice } from './memberChoices';
import { closeScreenDialog, isScreenDialogOpen, saveScreen } from './saveScreen';
import { defaultScreenName, findNameFlaw, getSuperScreenTextIds, listNamesakes } from './screenNames';

const WIDTH_PX = 520;

const SCREEN_TYPES = [...CONNECTOR_SCREEN_TYPES, ScreenType.LED];

/** The types to choose from when a key of the desk has asked for a screen. The key cannot say which kind is meant. */
const TYPES_FOR_KEY = [...SCREEN_TYPES, ScreenType.superScreen, ScreenType.null];

interface ScreenCreateDialogProps {
  kind: ScreenKind;
  initialInfo: ScreenEditInfo;
}

export function ScreenCreateDialog({ kind: firstKind, initialInfo }: ScreenCreateDialogProps) {
  const formatMessage = useFormatMessage();
  const navigate = useNavigate();
  const [values, setValues] = useState(initialInfo);
  const change = (fields: Partial<ScreenEditInfo>) => setValues((old) => ({ ...old, ...fields }));
  const kind = values.screenType === ScreenType.superScreen ? 'superScreen' : firstKind;
  const isSuper = kind === 'superScreen';
  const isNew = !initialInfo.id;
  const hasMembers = isSuper || SCREEN_TYPES.some((type) => type === values.screenType);

  const live = {
    choices: useMemberChoices(kind, values),
    namesakes: useScreenStore(useShallow(() => listNamesakes(kind, initialInfo.id))),
  };
  // The choices and names as they were when the dialog was sent. While a screen is being saved, its name and its members
  // would seem to be taken by that very screen.
  const [sent, setSent] = useState<typeof live>();
  const { choices, namesakes } = sent ?? live;
  // A ticked choice may have vanished meanwhile. What was a member before stays one: it may be back in a moment, and
  // only the operator takes members out.
  const ticked = values.selectedInfo.filter(
    (key) => initialInfo.selectedInfo.includes(key) || choices.some((choice) => choice.key === key),
  );
  // The only device that a new screen can have is ticked already, until the operator ticks by hand.
  const possible = choices.filter(({ obstacle }) => !obstacle);
  const isProposed = isNew && !isSuper && possible.length === 1 && values.selectedInfo === initialInfo.selectedInfo;
  const members = isProposed && ticked.length === 0 ? possible.map(({ key }) => key) : ticked;
  const unfit = choices.find(({ key, obstacle }) => hasMembers && obstacle && members.includes(key));
  const nameFlaw = findNameFlaw(values.screenName, namesakes);
  const lack: MessageId | undefined =
    members.length >= (isSuper && isNew ? 2 : 1) || !hasMembers
      ? undefined
      : isSuper
        ? 'screen-dialog-needs-screens'
        : choices.length > 0 && possible.length === 0
          ? 'screen-dialog-no-choice'
          : 'no-device-msg';
  const flaw = nameFlaw ?? lack;
  const losesOutputs = choices.some(({ key, warning }) => warning && !members.includes(key));

  const leavingKeys = listLeavingOutputs(
    initialInfo.id,
    initialInfo.selectedInfo.filter((key) => !members.includes(key)),
  ).join();
  const [sharing, setSharing] = useState<readonly string[]>([]);
  useEffect(() => {
    let isCurrent = true;
    const keys = leavingKeys ? leavingKeys.split(',') : [];
    void findScreensSharingInterfaces(keys).then((names) => isCurrent && setSharing([...new Set(names)]));
    return () => {
      isCurrent = false;
    };
  }, [leavingKeys]);

  async function save() {
    setSent(live);
    const entered = { ...values, screenName: values.screenName.trim(), selectedInfo: members };
    const failure = await saveScreen(kind, entered, initialInfo);
    if (failure) setSent(undefined);
    // A new LED screen still has empty canvases, which are filled on the page of the LED walls.
    const isFilledNext = isNew && values.screenType === ScreenType.LED && isScreenDialogOpen(initialInfo);
    if (!failure && isFilledNext) void navigate(ROUTES.ledScreen);
    return failure;
  }

  /** Changes the type. A group has other members, and a proposed name of its own. */
  function chooseType(screenType: ScreenType): void {
    const nextKind = screenType === ScreenType.superScreen ? 'superScreen' : 'screen';
    const isNameFree = values.screenName === defaultScreenName(kind);
    change({
      screenType,
      ...(nextKind !== kind && { selectedInfo: [], ...(isNameFree && { screenName: defaultScreenName(nextKind) }) }),
    });
  }

  const toggle = (key: string) => change({ selectedInfo: toggleEntry(members, key) });
  const createId = isSuper ? getSuperScreenTextIds().create : 'screen-normal-create';

  return (
    <ActionDialog
      titleId={isNew ? createId : 'screen-dialog-edit'}
      widthPx={WIDTH_PX}
      isDangerous={losesOutputs}
      obstacle={flaw ? formatMessage({ id: flaw }) : unfit && `${unfit.name}${colon()}${unfit.obstacle}`}
      act={save}
      onClose={closeScreenDialog}
    >
      {(submit) => (
        <>
          <TextField
            id="screen-dialog-name"
            label={formatMessage({ id: 'screen-attribute-screen-name' })}
            takesFocus
            maxBytes={NAME_MAX_BYTES}
            flaw={nameFlaw && formatMessage({ id: nameFlaw })}
            value={values.screenName}
            onChange={(screenName) => change({ screenName })}
            onEnter={submit}
          />
          {isNew && firstKind === 'screen' && (
            <div className="field">
              <span className="quiet">{formatMessage({ id: 'screen-category' })}</span>
              <Radio.Group
                aria-label={formatMessage({ id: 'screen-category' })}
                options={(initialInfo.creationKey ? TYPES_FOR_KEY : SCREEN_TYPES).map((value) => ({
                  value,
                  label: nameType(value, readDeviceBaseInfo(members[0] ?? '')?.modelId),
                }))}
                value={values.screenType}
                onChange={({ target }) => chooseType(target.value)}
              />
            </div>
          )}
          {hasMembers && (
            <div className="field">
              <span className="quiet">{formatMessage({ id: isSuper ? 'screen-list' : 'common-nav-devices' })}</span>
              <div className="choices">
                {choices.map((choice) => (
                  <Member key={choice.key} choice={choice} isTicked={members.includes(choice.key)} toggle={toggle} />
                ))}
                {choices.length === 0 && <p>{formatMessage({ id: isSuper ? 'create-screen-tips' : 'no-devices' })}</p>}
              </div>
              {sharing.length > 0 && (
                <p className="note moves">
                  {formatMessage({ id: 'screen-dialog-shared-outputs' }, { names: sharing.join(', ') })}
                </p>
              )}
              {lack && choices.length > 0 && <span className="quiet">{formatMessage({ id: lack })}</span>}
            </div>
          )}
        </>
      )}
    </ActionDialog>
  );
}

function nameType(type: ScreenType, modelId: ModelId | undefined): string {
  if (type === ScreenType.null) return formatMessage({ id: 'screen-dialog-empty' });
  return type === ScreenType.superScreen
    ? formatMessage({ id: getSuperScreenTextIds().name })
    : formatScreenType(type, modelId);
}

function useMemberChoices(kind: ScreenKind, values: ScreenEditInfo): MemberChoice[] {
  // The choices are read from these stores and sections, so the dialog follows them.
  const devices = useDeviceListStore(({ deviceList }) => deviceList);
  useScreenStore(({ allScreen }) => allScreen);
  useLedScreenStore(({ ledScreenList }) => ledScreenList);
  const snList = devices.map(({ sn }) => sn);
  useDeviceStoresByKey(snList, DeviceStoreKey.interfaceList);
  // The canvases of LED walls are read after all else, and again when a wall is gone.
  useDeviceStoresByKey(snList, DeviceStoreKey.canvasList);
  return kind === 'screen' ? listDeviceChoices(values) : listScreenChoices(values);
}

function Member({ choice, isTicked, toggle }: { choice: MemberChoice; isTicked: boolean; toggle(key: string): void }) {
  const { key, name, facts, obstacle, warning } = choice;
  return (
    <Checkbox
      className="choice"
      value={key}
      checked={isTicked}
      disabled={Boolean(obstacle) && !isTicked}
      onChange={() => toggle(key)}
    >
      <strong className="ellipsis" title={name}>
        {name}
      </strong>
      <span className="quiet">{facts}</span>
      {obstacle && <span className={`note ${isTicked ? 'flaw' : 'quiet'}`}>{obstacle}</span>}
      {warning && !isTicked && <span className="note moves">{warning}</span>}
    </Checkbox>
  );
}
