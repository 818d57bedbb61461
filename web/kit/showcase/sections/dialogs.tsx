import { Modal } from 'antd';
import { useState } from 'react';
import { KitButton } from '../../controls/buttonAndCollapse';
import {
  KitConfirm,
  KitModal,
  MessageModal,
  type MessageModalProps,
  ModalPanel,
  openPromiseModal,
  useConfirmModal,
} from '../../controls/modals';
import { KitInputNumber } from '../../controls/numberInput';
import { Shelf, Specimen, useReports } from '../Specimen';

const QUESTION = 'Delete the preset "Keynote"? Desk keys that recall it will lose their function.';
const SAVING_MS = 600;

const MESSAGES: Record<string, MessageModalProps> = {
  warning: { showIconType: 'warningTips', tips: QUESTION, descColorW: 'color-w' },
  'with title': { title: 'Delete preset', showIconType: 'infoTips', tips: QUESTION, content: 'Used by 3 desk keys.' },
  success: { showIconType: 'successTips', tips: 'The project was exported.', isHideCancel: true, closable: false },
  failure: { showIconType: 'failTips', tips: 'The device did not answer.', isHideFooter: true, isMaskClosable: true },
  waiting: { tips: 'Restarting the device...', loading: true },
  'not confirmable': { tips: 'Select a screen first.', isConfirmDisabled: true },
};

export default function Dialogs() {
  const [report, reports] = useReports();
  const [shown, setShown] = useState<string>();
  const [confirmApi, confirmHolder] = useConfirmModal();
  const closeWith = (answer: string) => () => {
    report(answer);
    setShown(undefined);
  };
  const answers = { handleOk: () => report('ok'), handleCancel: () => report('cancel') };

  const openers: Record<string, () => unknown> = {
    ...Object.fromEntries([...Object.keys(MESSAGES), 'modal'].map((name) => [name, () => setShown(name)])),
    'confirm hook': () => confirmApi.open({ tips: QUESTION, showInfoIcon: true, descColorW: 'color-w', ...answers }),
    'confirm hook, closable': () =>
      confirmApi.open({ title: 'Delete preset', tips: QUESTION, ...answers }, { closable: true }),
    'from code': () =>
      KitConfirm({ title: 'Delete preset', content: QUESTION, centered: true, onOk: answers.handleOk }),
    promise: async () => report((await askForTarget()) ?? 'no answer'),
  };

  return (
    <Shelf title="Dialogs">
      {Object.entries(openers).map(([label, open]) => (
        <Specimen key={label} label={label}>
          <KitButton onClick={open}>Open</KitButton>
        </Specimen>
      ))}
      <Specimen label="answers">{reports}</Specimen>
      {confirmHolder}
      {Object.entries(MESSAGES).map(([name, props]) => (
        <MessageModal
          key={name}
          {...props}
          destroyOnClose
          isModalVisible={shown === name}
          handleOk={closeWith('ok')}
          handleCancel={closeWith('cancel')}
        />
      ))}
      <KitModal
        title="Save project"
        centered
        open={shown === 'modal'}
        onCancel={closeWith('cancel')}
        onOk={async () => {
          report('saving');
          await new Promise((resolve) => setTimeout(resolve, SAVING_MS));
          closeWith('saved')();
        }}
      >
        <p>Saving takes a moment; a second click does not save twice.</p>
        <KitInputNumber aria-label="Copies" prefix="Copies" min={1} defaultValue={1} />
      </KitModal>
    </Shelf>
  );
}

function askForTarget() {
  const content = (resolve: (target: string) => void) => (
    <ModalPanel
      buttons={['PVW', 'PGM'].map((target) => (
        <KitButton key={target} onClick={() => resolve(target)}>
          {target}
        </KitButton>
      ))}
    >
      Where shall the preset be loaded?
    </ModalPanel>
  );
  return openPromiseModal({ content, closable: true, ignoreError: true }, Modal);
}
