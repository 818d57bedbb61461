import { vi } from 'vitest';
import { DEVICE_ACTS, DEVICE_VIEWS } from '../../../../tests/support/lostAnswers/deviceActs';
import { testLostAnswers } from '../../../../tests/support/lostAnswers/loseAnswers';
import { WALL_DEVICE } from '../../../../tests/support/lostAnswers/wallActs';

vi.mock('../../foundation/logging/logger');
vi.mock('../../api/changes/askOperator', () => ({ askOperator: async () => true }));

testLostAnswers(DEVICE_ACTS, { others: [WALL_DEVICE], views: DEVICE_VIEWS });
