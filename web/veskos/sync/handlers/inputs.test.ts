import { expect, test } from 'vitest';
import { A } from '../../../../tests/support/showBench';
import { startSnapshotBench } from '../../../../tests/support/snapshotBench';
import { SignalState } from '../../foundation/enums/interface';
import { DataChangeCommandTag as Tag } from '../../foundation/enums/messages';
import { DeviceReportTag as Report } from '../../foundation/enums/reportTags';
import { LayerSourceTabLabel, LayerSourceType, PictureType } from '../../foundation/enums/source';
import { toPanelInputRecords, toPanelPictureRecords } from '../payload/inputRecords';

test('the backup flags follow the setting and the signal of the stand-in', async () => {
  const { device, report, tell, settle } = startSnapshotBench();
  const [main, standIn] = device(A).interfaceList;
  if (!main || !standIn) expect.unreachable();
  const show = (state: SignalState) =>
    tell(Tag.changeSignalTypeTag, {
      signalType: LayerSourceTabLabel.InputSource,
      sourceList: toPanelInputRecords(A, [main, { ...standIn, state }]),
    });
  const backedUp = async () => (await settle()).inputs.filter(({ hasBackup }) => hasBackup).map(({ name }) => name);
  const [primarySourceType, backupSourceType] = [LayerSourceType.input, LayerSourceType.input];
  const ids = { primarySourceId: main.interfaceId, backupSourceId: standIn.interfaceId };
  const pair = { ...ids, primarySourceType, backupSourceType, switchMode: 0 };
  show(SignalState.haveSignal);
  report(Report.sourceBackupTag, { sourceBackup: { enable: 1, backup: [pair] } });
  expect(await backedUp()).toEqual([main.general.name]);
  show(SignalState.noSignal);
  expect(await backedUp()).toEqual([]);
});

test('the newest imported picture comes first, also when its device has told no more than its id', async () => {
  const { report, tell, settle } = startSnapshotBench();
  const signalType = LayerSourceTabLabel.Bkg;
  const names = ['a', 'b', 'c', 'd'];
  const pictures = names.map((name, at) => ({
    ...{ pictureId: at + 1, pictureObj: { type: PictureType.BKG }, general: { name } },
  }));
  report(Report.pictureImportTag, { pictureId: 3 });
  report(Report.pictureImportTag, pictures[3]);
  tell(Tag.changeSignalTypeTag, { signalType, sourceList: toPanelPictureRecords(A, pictures, signalType) });
  const desk = await settle();
  expect(desk.inputs).toMatchObject(['d', 'c', 'a', 'b'].map((name) => ({ name, type: 999, signal: 1 })));
  expect(desk.additionInfos).toContainEqual({ infoSign: 4, content: '307' });
});
