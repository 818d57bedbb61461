import { createSetting } from '../../../kit/form/createSetting';
import type { Edit, Setting } from '../../../kit/form/setting';
import { findRefuser } from '../../api/changes/tellRefusal';
import type { ChangeReply, Failure } from '../../api/client/serviceReply';
import { numberRequest } from '../../device/reports/reportBus';
import {
  type DeviceSettingOptions,
  deviceRules,
  findRefusal,
  isAway,
  trackOn,
} from '../../device/settings/deviceRules';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import { readScreen, useScreenStore } from '../stores/screenStore';
import { changeScreenShares } from './changeScreenShares';
import { groupByValue } from './groupByValue';

/** What one device has of a screen. A screen stands in a form as the shares of all its devices. */
export type ScreenShare = OnDevice<DeviceScreenInfo>;

/** Reads a share again, as forms hand it in as it was when its screen was selected. */
export const readShare = (share: ScreenShare): ScreenShare => ({
  ...(readDeviceScreenList(share.sn).find(({ guid }) => guid === share.guid) ?? share),
  sn: share.sn,
});

/** What a request says about one screen. */
export type ScreenEntry<Field extends keyof DeviceScreenInfo> = Pick<DeviceScreenInfo, 'guid' | 'screenId' | Field>;

interface ScreenSettingOptions<Field extends keyof DeviceScreenInfo> extends DeviceSettingOptions<ScreenShare> {
  /**
   * Whom one request serves: a device with its shares, a screen with all its devices, a group of screens, or everything
   * that gets the same value. A screen that is served as a whole has one entry with the value that the form shows, and
   * its main device gets the request.
   */
  serves: 'device' | 'screen' | 'group' | 'all';
  /**
   * Sends the request. The entries have the ids that the screens have on this device. `isAlone` says that it is for this
   * device only, since another one of the screen is away.
   */
  send(
    entries: [ScreenEntry<Field>, ...ScreenEntry<Field>[]],
    device: { sn: string; seq: number },
    isAlone: boolean,
  ): Promise<ChangeReply>;
  check?(entries: ScreenEntry<Field>[], device: { sn: string }): Promise<boolean>;
  /** Whether a value takes something off the screen that was shown for a moment. */
  takesOff?(value: Pick<DeviceScreenInfo, Field>): boolean;
  /** Gives the text for a refusal that has a special meaning for this setting. */
  describeRefusal?(reply: Failure): string | undefined;
}

/** Makes the setting for one field of screens, such as their picture or their sound. */
export const screenSetting = <Field extends keyof DeviceScreenInfo>(
  field: Field,
  options: ScreenSettingOptions<Field>,
): Setting<ScreenShare, DeviceScreenInfo[Field]> =>
  createScreenSetting(options, {
    read: (share) => share[field],
    toFields: (value) => ({ [field]: value }) as unknown as Pick<DeviceScreenInfo, Field>,
  });

/** Makes the setting for several fields of screens that one request changes together. */
export const screenFieldsSetting = <Field extends keyof DeviceScreenInfo>(
  fields: readonly Field[],
  options: ScreenSettingOptions<Field>,
): Setting<ScreenShare, Pick<DeviceScreenInfo, Field>> =>
  createScreenSetting(options, {
    read: (share) =>
      Object.fromEntries(fields.map((field) => [field, share[field]])) as unknown as Pick<DeviceScreenInfo, Field>,
    toFields: (value) => value,
  });

/** Finds the group that a screen belongs to. */
const findGroup = (guid: string) =>
  useScreenStore
    .getState()
    .superScreenList.find(({ normalScreenList }) => normalScreenList.some((member) => member.guid === guid))?.guid;

interface Form<Field extends keyof DeviceScreenInfo, Value> {
  read(share: ScreenShare): Value;
  toFields(value: Value): Pick<DeviceScreenInfo, Field>;
}

function createScreenSetting<Field extends keyof DeviceScreenInfo, Value>(
  { serves, send, check, takesOff, describeRefusal, ...options }: ScreenSettingOptions<Field>,
  { read, toFields }: Form<Field, Value>,
): Setting<ScreenShare, Value> {
  const nameOf = ({ sn, guid }: ScreenShare) => `${sn} ${guid}`;

  /**
   * Finds the share whose device gets the request. A request for a whole screen goes to the main one of its devices.
   */
  function findAddressed(edits: readonly Edit<ScreenShare, Value>[]): ScreenShare | undefined {
    const first = edits[0]?.thing;
    const mainSn = serves === 'screen' ? readScreen(first?.guid)?.sn : undefined;
    return edits.find(({ thing }) => thing.sn === mainSn)?.thing ?? first;
  }
  const snOf = (edits: readonly Edit<ScreenShare, Value>[]) => findAddressed(edits)?.sn ?? '';

  function toEntries(edits: readonly Edit<ScreenShare, Value>[]) {
    const guids = edits.map(({ thing }) => thing.guid);
    const named = serves === 'device' ? edits : edits.filter(({ thing }, at) => guids.indexOf(thing.guid) === at);
    const addressed = serves === 'screen' ? findAddressed(edits) : undefined;
    return named.map(({ thing, value }) => {
      const { guid, screenId } = addressed ?? thing;
      return { guid, screenId, ...toFields(value) };
    }) as [ScreenEntry<Field>, ...ScreenEntry<Field>[]];
  }

  function draw(edits: readonly Edit<ScreenShare, Value>[]): void {
    for (const { thing, value } of edits)
      changeScreenShares(thing.sn, (share) => (share.guid === thing.guid ? { ...share, ...toFields(value) } : share));
  }

  /**
   * Sends apart what is for screens of which a device is away, since a service may refuse a request for that. What takes
   * something off the picture then goes to each device by itself.
   */
  function toRequests(edits: readonly Edit<ScreenShare, Value>[]) {
    const isTorn = ({ thing: { guid } }: Edit<ScreenShare, Value>) =>
      serves !== 'device' && (readScreen(guid)?.deviceList.some(isAway) ?? false);
    const [whole, torn] = [edits.filter((edit) => !isTorn(edit)), edits.filter(isTorn)];
    const isAlone = takesOff !== undefined;
    return [
      ...(whole.length > 0 ? [{ edits: whole, isAlone: false }] : []),
      ...(isAlone ? torn.map((edit) => [edit]) : [torn]).flatMap((own) =>
        own.length > 0 ? { edits: own, isAlone } : [],
      ),
    ];
  }

  return createSetting({
    ...deviceRules<ScreenShare, Value>(options, DeviceStoreKey.screenList),
    offeredBy: 'some',
    takesOff: takesOff && ((value) => takesOff(toFields(value))),
    read,
    nameOf,
    receiverOf: ({ sn, guid }) => ({ device: sn, screen: guid, group: findGroup(guid) ?? guid, all: '' })[serves],
    hostOf: serves === 'all' ? ({ guid }) => guid : undefined,
    recordOf: serves === 'device' ? undefined : ({ guid }) => guid,
    track: (share) =>
      trackOn(share.sn, {
        key: nameOf(share),
        find() {
          const found = readDeviceScreenList(share.sn).find(({ guid }) => guid === share.guid);
          return found && { ...found, sn: share.sn };
        },
      }),
    draw,
    check: check && ((_receiver, edits) => check(toEntries(edits), { sn: snOf(edits) })),
    async send(_receiver, edits, repetition) {
      const seq = numberRequest(options.tag, () => draw(edits));
      // While a request was under way, screens may have got different values one after the other.
      const groups = serves === 'all' || serves === 'group' ? groupByValue(edits) : [edits];
      const answers = groups.flatMap(toRequests).map(({ edits: own, isAlone }) => {
        const refuser = findRefuser(own.map(({ thing }) => thing.sn));
        const request = () => send(toEntries(own), { sn: snOf(own), seq }, isAlone);
        const parts = own.map(({ thing: { sn, guid }, value }) => ({ sn, part: { guid, ...toFields(value) } }));
        const outcome = { key: DeviceStoreKey.screenList, parts };
        return findRefusal(refuser, request, repetition, describeRefusal, outcome);
      });
      return (await Promise.all(answers)).find(Boolean);
    },
  });
}
