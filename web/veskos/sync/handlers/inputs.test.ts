import { expect, test } from 'vitest';
import { A, B } from '../../../../tests/support/showBench';
import { startSnapshotBench } from '../../../../tests/support/snapshotBench';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { SignalState } from '../../foundation/enums/interface';
import { DataChangeCommandTag as Tag } from '../../foundation/enums/messages';
import { DeviceReportTag as Report } from '../../foundation/enums/reportTags';
import { LayerSourceTabLabel, LayerSourceType, PictureType, SourceLinkMode } from '../../foundation/enums/source';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { toPanelInputRecords, toPanelPictureRecords } from '../payload/inputRecords';

const aCrop = (cropId: number, sourceId: number, name: string) => ({ cropId, cropIdObj: { sourceId }, name });
const aPicture = (pictureId: number, name: string, type = PictureType.BKG) => ({
  pictureId,
  pictureObj: { type },
  general: { name },
});

/**
 * Starts with a link to B's third input, its crop and two inputs of A on the keys. The crop has the id of another
 * input.
 */
async function startInputs() {
  const bench = startSnapshotBench();
  const [model] = bench.device(A).interfaceList;
  const anInput = (interfaceId: number, name: string, fields = {}) =>
    ({ ...model, interfaceId, index: interfaceId, general: { name }, crops: [], ...fields }) as InterfaceRecord;
  const linkTo = (sourceId: number) => ({
    isLink: SourceLinkMode.link,
    sourceInfo: { identify: '00:00:12', sourceId },
  });
  const sourceList = toPanelInputRecords(A, [
    anInput(50, 'link', { linkInfo: linkTo(3), crops: [aCrop(9, 50, 'link-crop')] }),
    anInput(1, 'one', { crops: [aCrop(3, 1, 'one-crop')] }),
    anInput(3, 'three'),
  ]);
  bench.tell(Tag.changeSignalTypeTag, { signalType: LayerSourceTabLabel.InputSource, sourceList });
  await bench.settle();

  /** Gives the names of the shown sources. One without a signal is marked with "-", an overloaded one with "!". */
  const look = async () =>
    (await bench.settle()).inputs
      .map(({ name, signal, overload }) => `${name}${signal ? '' : '-'}${overload ? '!' : ''}`)
      .join(' ');
  return { ...bench, anInput, linkTo, look };
}

const dark = (interfaceId: number) => [{ interfaceId, state: SignalState.noSignal }];
const withdrawn = { auxiliaryInfo: { connectorInfo: { workMode: ConnectorBackupRole.none } } };

test.each([
  ['a lost signal', Report.interfaceTag, A, dark(1), 'link link-crop one- one-crop- three'],
  ['an overload', Report.interfaceTag, A, [{ interfaceId: 3, state: 5 }], 'link link-crop one one-crop three!'],
  ['a signal lost behind a link', Report.interfaceTag, B, dark(3), 'link- link-crop- one one-crop three'],
  ['a withdrawn connector', Report.interfaceTag, A, [{ interfaceId: 1, ...withdrawn }], 'link link-crop three'],
  ['a removed link', Report.deleteLinkSourceTag, A, { list: [50] }, 'one one-crop three'],
  [
    'a new name',
    Report.renameInputSourceTag,
    A,
    [{ interfaceId: 3, general: { name: 'x' } }],
    'link link-crop one one-crop x',
  ],
  ['a new crop', Report.interfaceCropTag, A, [aCrop(4, 1, 'x')], 'link link-crop one one-crop x three'],
  ['a changed crop', Report.interfaceCropTag, A, [aCrop(3, 1, 'x')], 'link link-crop one x three'],
  ['a deleted crop', Report.interfaceCropDeleteTag, A, [{ cropId: 3 }], 'link link-crop one three'],
])('the input keys after %s', async (_, tag, sn, body, expected) => {
  const { report, look } = await startInputs();
  report(tag, body, { sn });
  expect(await look()).toBe(expected);
});

test('new interfaces put the keys in order, a link has the name of its source, and no crop gets lost', async () => {
  const { report, anInput, linkTo, look } = await startInputs();
  report(Report.interfaceTag, [anInput(2, 'two'), anInput(51, 'own name', { linkInfo: linkTo(6) })]);
  expect(await look()).toBe('link Graphics one two three link-crop one-crop');
});

test('a connector that only copies or backs up another input gets no key', async () => {
  const { report, anInput, look } = await startInputs();
  const roleOf = (workMode: ConnectorBackupRole, model = anInput(0, '')) => ({
    auxiliaryInfo: { ...model.auxiliaryInfo, connectorInfo: { ...model.auxiliaryInfo.connectorInfo, workMode } },
  });
  const { copy, backup } = ConnectorBackupRole;
  report(Report.interfaceTag, [anInput(1, 'one'), anInput(7, 'copy', roleOf(copy)), anInput(8, 'b', roleOf(backup))]);
  expect(await look()).toBe('link link-crop one one-crop three');
  report(Report.interfaceTag, [anInput(3, 'three', roleOf(copy))]);
  expect(await look()).toBe('link link-crop one one-crop');
});

test("another device's sources, pictures, and a report that says nothing new cause no request", async () => {
  const { report, anInput, settle } = await startInputs();
  report(Report.interfaceTag, [anInput(1, 'one')]);
  report(Report.pictureDeleteTag, [{ pictureId: 1 }]);
  report(Report.interfaceTag, dark(1), { sn: B });
  report(Report.interfaceCropTag, [aCrop(4, 1, 'x')], { sn: B });
  report(Report.interfaceCropDeleteTag, [{ cropId: 3 }], { sn: B });
  report(Report.renameInputSourceTag, [{ interfaceId: 1, general: { name: 'x' } }], { sn: B });
  report(Report.renameDeviceTag, { general: { name: 'x' } }, { sn: B });
  expect((await settle()).puts).toBe(0);
});

test('the backup flags follow the setting and the signal of the stand-in', async () => {
  const { report, settle } = await startInputs();
  const { input } = LayerSourceType;
  const pair = { primarySourceId: 1, primarySourceType: input, backupSourceId: 3, backupSourceType: input };
  const backedUp = async () => (await settle()).inputs.filter(({ hasBackup }) => hasBackup).map(({ name }) => name);
  report(Report.sourceBackupTag, { sourceBackup: { enable: 1, backup: [{ ...pair, switchMode: 0 }] } });
  expect(await backedUp()).toEqual(['one']);
  report(Report.interfaceTag, dark(3));
  expect(await backedUp()).toEqual([]);
});

test('a picture tab follows the pictures of its kind, and no report about inputs', async () => {
  const { tell, report, anInput, settle } = await startInputs();
  const signalType = LayerSourceTabLabel.Bkg;
  const sourceList = toPanelPictureRecords(A, [aPicture(1, 'a'), aPicture(2, 'b')] as never, signalType);
  tell(Tag.changeSignalTypeTag, { signalType, sourceList });
  report(Report.pictureImportTag, aPicture(3, 'c'));
  report(Report.pictureImportTag, aPicture(4, 'logo', PictureType.LOGO));
  // Some devices report no more of a new picture.
  report(Report.pictureImportTag, { pictureId: 5 });
  report(Report.pictureChangeNameTag, { pictureId: 1, name: 'renamed' });
  report(Report.pictureDeleteTag, [{ pictureId: 2 }]);
  report(Report.pictureDeleteTag, [{ pictureId: 1 }], { sn: B });
  report(Report.interfaceTag, [anInput(7, 'seven'), ...dark(1)]);
  report(Report.interfaceCropTag, [aCrop(4, 1, 'x')]);
  const desk = await settle();
  expect(desk.inputs).toMatchObject(['c', 'renamed'].map((name) => ({ name, type: 999, signal: 1 })));
  expect(desk.additionInfos).toContainEqual({ infoSign: 4, content: '307' });
});
