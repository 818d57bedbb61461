import { ConfigProvider } from 'antd';
import { type RefObject, useImperativeHandle, useLayoutEffect, useState } from 'react';
import { KitComponentConfigProvider } from '../../../kit/config/providers/KitComponentConfigProvider';
import { SettingSection } from '../../../kit/form/SettingSection';
import type { Section } from '../../../kit/form/section';
import { useSteady } from '../../../kit/form/useSteady';
import { usePageRuntime } from '../../locale/PageRuntime';
import type { PageMessageId } from '../../messages/lookup';
import { OnOffValue } from '../../model/enums';
import { type PanelThing, usePanelForm } from '../panelForm';
import './cabinetNetBackupPanel.css';

export interface NetBackupValues {
  /** Whether the network ports of the cabinets back each other up. */
  cabinetNetBackup: OnOffValue;
  /** How the backup is verified. */
  cabinetNetBackupValidate?: number | string;
}

export interface NetBackupOption {
  label: string;
  value: number | string;
}

/** The panel's form, with which its owner reads, writes and checks the fields. */
export interface NetBackupForm {
  getFieldsValue(): NetBackupValues;
  setFieldsValue(values: Partial<NetBackupValues>): void;
  /** Checks the fields. Rejects a verification that is not offered. */
  validateFields(): Promise<NetBackupValues>;
}

interface CabinetNetBackupPanelProps {
  refInstance?: RefObject<{ form: NetBackupForm } | null>;
  /** The values to begin with. Other ones are written into the fields. */
  initialValues?: NetBackupValues;
  /** Called on each change, also of values that the owner writes. */
  onFormValuesChange?(changed: Partial<NetBackupValues>, all: NetBackupValues): void;
  disabledAllFields?: boolean;
  networkBackupDisabled?: boolean;
  /** Whether only the verification can be chosen. */
  networkBackupSwitchDisabled?: boolean;
  /** The message that says why something is disabled. */
  obstacle?: string;
  cabinetNetBackupValidateOptions?: readonly NetBackupOption[];
}

interface Told {
  obstacle: string | undefined;
  switchObstacle: string | undefined;
  options: readonly NetBackupOption[];
}

type BackupThing = PanelThing<NetBackupValues, Told>;
type BackupTable = Omit<Section<BackupThing, NetBackupValues>, 'setting'>;

const NO_OPTIONS: readonly NetBackupOption[] = [];
const UNKNOWN: NetBackupValues = { cabinetNetBackup: OnOffValue.off };
const NO_REASON: PageMessageId = 'mini-attributes-fixed';
const TITLE_ID: PageMessageId = 'screen-led-cabinet-net-port-back';
const VERIFY_ID: PageMessageId = 'led-fix-attr-cabinet-backup-enable';

const HEADER: BackupTable = {
  titleId: TITLE_ID,
  switchPath: 'cabinetNetBackup',
  fields: [],
  findSwitchObstacle: (_, { told }) => told.switchObstacle,
};

const WITH_VERIFICATION: BackupTable = {
  ...HEADER,
  fields: [
    {
      kind: 'select',
      path: 'cabinetNetBackupValidate',
      labelId: VERIFY_ID,
      options: ({ told }) => told.options.map(({ value, label: labelId }) => ({ value, labelId })),
    },
  ],
};

const findCabinetAttributes = () => document.getElementById('led-cabinet-attr') ?? document.body;

/** The panel for the backup of an LED screen's network ports. It sends nothing itself. */
export function CabinetNetBackupPanel(props: CabinetNetBackupPanelProps) {
  const { refInstance, disabledAllFields, networkBackupDisabled, networkBackupSwitchDisabled } = props;
  const { obstacle = NO_REASON, cabinetNetBackupValidateOptions: options = NO_OPTIONS } = props;
  const isPc = usePageRuntime() === 'pc';
  const [initialValues] = useSteady([props.initialValues]);

  const { things, store, write, setting } = usePanelForm<NetBackupValues, Told>(
    () => UNKNOWN,
    {
      obstacle: disabledAllFields || networkBackupDisabled ? obstacle : undefined,
      switchObstacle: networkBackupSwitchDisabled ? obstacle : undefined,
      options,
    },
    { onChange: props.onFormValuesChange },
  );
  const [sections] = useState({ bare: { ...HEADER, setting }, full: { ...WITH_VERIFICATION, setting } });

  useLayoutEffect(() => {
    if (initialValues) write(initialValues);
  }, [initialValues, write]);

  useImperativeHandle(refInstance, () => ({
    form: {
      getFieldsValue: store.getState,
      setFieldsValue: write,
      async validateFields() {
        const values = store.getState();
        const { cabinetNetBackupValidate: chosen } = values;
        if (options.length > 0 && !options.some(({ value }) => value === chosen)) {
          throw new Error('the verification of the port backup is not offered');
        }
        return values;
      },
    },
  }));

  return (
    <div className="cabinet-net-backup" data-empty={options.length === 0}>
      <KitComponentConfigProvider size={isPc ? 'small' : 'middle'}>
        <ConfigProvider getPopupContainer={findCabinetAttributes}>
          <SettingSection section={options.length === 0 ? sections.bare : sections.full} things={things} />
        </ConfigProvider>
      </KitComponentConfigProvider>
    </div>
  );
}
