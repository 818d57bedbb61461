import { Spin } from 'antd';
import { createPortal } from 'react-dom';
import { createGlobalLoading } from './pendingLoading';
import './loading.css';

/** Fills the global overlay. The overlay comes and goes by itself, so it is only drawn once. */
export const GlobalLoading = () => createPortal(<Spin size="large" />, createGlobalLoading());
