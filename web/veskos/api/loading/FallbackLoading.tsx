import { Spin } from 'antd';
import { LOADING_OVERLAY_IDS } from './pendingLoading';
import './loading.css';

/** A spinner in the place of a page that is still loading. */
export const FallbackLoading = () => (
  <div id={LOADING_OVERLAY_IDS.fallback} className="fallback-loading" role="status" aria-busy="true">
    <Spin size="large" />
  </div>
);
