import { Spin } from 'antd';
import { useEffect } from 'react';
import { createPortal } from 'react-dom';
import { useLocation } from 'react-router';
import { createGlobalLoading, forgetPendingLoading } from './pendingLoading';
import './loading.css';

/** The spinner in the global overlay. The overlay comes and goes by itself, at the latest with the page that it covers. */
export function GlobalLoading() {
  const { pathname } = useLocation();
  useEffect(() => forgetPendingLoading, [pathname]);
  return createPortal(<Spin size="large" />, createGlobalLoading());
}
