import '../../../../../tests/support/drawnInProcess';
import { cleanup, render } from '@testing-library/react';
import { MemoryRouter } from 'react-router';
import { afterEach, expect, test } from 'vitest';
import { LoginView } from './LoginView';

afterEach(cleanup);

test('a badge that is scanned at once goes into the field for the employee', () => {
  render(<LoginView />, { wrapper: MemoryRouter });
  expect(document.activeElement?.getAttribute('name')).toBe('employeeId');
});
