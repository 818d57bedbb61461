import { useEffect, useMemo, useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { SettingSection } from '../../../kit/form/SettingSection';
import { type DeviceFeatures, listsModel, loadDeviceFeatures } from '../../device/featureFiles/deviceFeatures';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useMemberShares } from '../panels/useMemberShares';
import { createTestPatternForm } from './createTestPatternForm';
import { readTestPatternConfig } from './testPatternConfig';
import { loadTestPatternParams } from './testPatternParams';
import { isResolutionExceeded, toClassicTestPatternSection, toNewTestPatternSection } from './testPatternSections';
import { WHOLE_SCREEN_TYPES } from './testPatternTypes';
import './testPattern.css';

/** Gives nothing until both files with the console's own rules about test patterns have been read. */
function useFeatureFiles(): DeviceFeatures | null | undefined {
  const [features, setFeatures] = useState<DeviceFeatures | null>();
  useEffect(() => {
    let isGone = false;
    void Promise.all([loadDeviceFeatures(), loadTestPatternParams()]).then(([found]) => isGone || setFeatures(found));
    return () => {
      isGone = true;
    };
  }, []);
  return features;
}

/** Whether the screen's first device has the newer set of test patterns. Null until that is known. */
function useNewTestPatterns({ snList, type }: ScreenRecord): boolean | null {
  const features = useFeatureFiles();
  const [sn = ''] = snList;
  const modelId = readDeviceBaseInfo(sn)?.modelId;
  const types = readTestPatternConfig({ sn, type }).type.options ?? [];
  return features === undefined
    ? null
    : listsModel(features?.NewTestPattern?.ModelId, modelId ?? '') &&
        types.some(({ value }) => WHOLE_SCREEN_TYPES.includes(value as number));
}

/** The test pattern of a screen or of a group of screens. */
export function TestPatternSection({ screen }: { screen: ScreenRecord }) {
  const isNew = useNewTestPatterns(screen);
  return isNew === null ? null : <TestPatternForm key={String(isNew)} screen={screen} isNew={isNew} />;
}

function TestPatternForm({ screen, isNew }: { screen: ScreenRecord; isNew: boolean }) {
  const formatMessage = useFormatMessage();
  const shares = useMemberShares(screen);
  const [form] = useState(() => createTestPatternForm(isNew));
  const isOn = shares.some(({ testPattern }) => testPattern.enable);
  const section = useMemo(
    () => (isNew ? toNewTestPatternSection : toClassicTestPatternSection)(form.setting, isOn),
    [form, isNew, isOn],
  );
  const { pattern, isSending } = useAtomValue(form.held);
  const [isApplying, setApplying] = useState(false);
  async function apply(): Promise<void> {
    setApplying(true);
    await form.apply(shares).finally(() => setApplying(false));
  }

  // While the pattern is off, there is nothing to apply: switching it on sends what was waiting.
  const isWaiting = pattern !== undefined && (isApplying || (isOn && !isSending));
  const flaw = shares.some(isResolutionExceeded) ? 'device-testPattern-screen-tips' : undefined;
  const tip = formatMessage({ id: flaw ?? 'device-testPattern-applyTip' });
  const button = isWaiting && (
    <div className="test-pattern-apply">
      <p title={tip}>{tip}</p>
      <KitButton
        type="primary"
        size="small"
        disabled={flaw !== undefined}
        loading={isApplying}
        onClick={() => void apply()}
      >
        {formatMessage({ id: 'common-action-apply' })}
      </KitButton>
    </div>
  );
  // Under all rows it could lie below the edge of the panel, and the chosen type would look as if it were shown.
  return <SettingSection section={section} things={shares} under={{ enable: button }} />;
}
