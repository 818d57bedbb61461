/*
 * Joins the control, query and assessment handlers into one table, which the type checks against
 * the system endpoints.
 */
import type { SYSTEM_ENDPOINTS } from '../../../web/veskos/api/contract/system';
import type { Handlers } from '../handler';
import { assessmentHandlers } from './assessmentHandlers';
import { controlHandlers } from './controlHandlers';
import { queryHandlers } from './queryHandlers';

export const systemHandlers: Handlers<typeof SYSTEM_ENDPOINTS> = {
  ...controlHandlers,
  ...queryHandlers,
  ...assessmentHandlers,
};
