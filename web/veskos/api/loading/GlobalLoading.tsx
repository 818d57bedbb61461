import { Spin } from 'antd';
import { createPortal } from 'react-dom';
import { createGlobalLoading } from './pendingLoading';
import './loading.css';

/** The spinner in the global overlay. The overlay comes and goes by itself, so this is only drawn once. */
export const GlobalLoading = () => createPortal(<Spin size="large" />, createGlobalLoading());
