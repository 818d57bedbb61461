import { Spin } from 'antd';
import { createContext, type ReactNode, useContext, useLayoutEffect } from 'react';
import { useStore } from 'zustand';
import { joinClasses } from '../../../kit/controls/joinClasses';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { SvgIcon, type SvgIconName } from '../../foundation/ui/SvgIcon';
import { hideGlobalLoadingNow, LOADING_OVERLAY_IDS } from './pendingLoading';
import { useSettingPageStore } from './settingPageStore';
import './loading.css';

export enum LoadingType {
  default = 'default',
  takeLoading = 'takeLoading',
  cutLoading = 'cutLoading',
  conditionLoading = 'conditionLoading',
  wsLoading = 'wsLoading',
  syncLoading = 'syncLoading',
}

/** What the page is waiting for. A layout that must wait gives this to the overlay inside it. */
export const LoadingContext = createContext<{ styleType: LoadingType; label?: MessageId }>({
  styleType: LoadingType.default,
});

/** The height at which the overlay lies over the card test's page, but under its dialog. */
const UNDER_SENDER_TEST = 100;

interface LayoutLoadingProps {
  /** The label, in place of the one from the context. */
  propsLabel?: MessageId;
  deviceName?: string;
  tipIcon?: SvgIconName;
}

/** The overlay of a page that must wait as a whole, for example for the connection to the service. */
export function LayoutLoading({ propsLabel, deviceName, tipIcon }: LayoutLoadingProps) {
  const formatMessage = useFormatMessage();
  const { styleType, label: contextLabel } = useContext(LoadingContext);
  const isUnderTest = useStore(useSettingPageStore, ({ showSenderTestModal }) => showSenderTestModal);
  // This runs after every drawing, because the other overlay may have come in between.
  useLayoutEffect(() => {
    if (document.getElementById(LOADING_OVERLAY_IDS.global)) hideGlobalLoadingNow();
  });

  const label = propsLabel ?? contextLabel;
  const text = label && formatMessage({ id: label });
  const isSpecial = styleType === LoadingType.conditionLoading || styleType === LoadingType.wsLoading;
  const isOnDesktop =
    styleType === LoadingType.conditionLoading && ConfigManage.getInstance().getExpandCfg().IsNormalScreen;
  const tip: ReactNode = isSpecial ? (
    text
  ) : (
    <>
      {tipIcon && <SvgIcon src={tipIcon} width={20} height={20} />}
      {deviceName ? `【${deviceName}】：${text}` : text}
    </>
  );
  return (
    <div
      id={LOADING_OVERLAY_IDS.layout}
      className={joinClasses('layout-loading', isSpecial && styleType, isOnDesktop && 'on-desktop')}
      style={!isSpecial && isUnderTest ? { zIndex: UNDER_SENDER_TEST } : undefined}
      role="status"
      aria-busy="true"
    >
      <Spin size="large" />
      {text && <p>{tip}</p>}
    </div>
  );
}
