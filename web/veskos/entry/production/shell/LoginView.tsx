import { Select } from 'antd';
import { type FormEvent, useEffect, useId, useState } from 'react';
import { useNavigate } from 'react-router';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { KitInput } from '../../../../kit/controls/textInputs';
import { toast } from '../../../../kit/toast/toast';
import type { MessageId } from '../../../foundation/messages/lookup';
import { useProductionText } from '../runner/productionText';
import { beginStatistics } from '../runner/testStatistics';
import { signIn } from './factorySystem';
import { type FactoryLogin, operatorAtom } from './operator';
import { getFirstRoute } from './productionPages';
import { signOut } from './testedDevice';

interface LoginField {
  name: keyof FactoryLogin;
  promptId: MessageId;
  placeholderId?: MessageId;
  /** The choices, by the value that is handed to the factory's system. A field without choices is typed. */
  choices?: Readonly<Record<string, MessageId>>;
}

const FIELDS: readonly LoginField[] = [
  { name: 'employeeId', promptId: 'production-login-employee-id', placeholderId: 'production-login-placeholder' },
  {
    name: 'location',
    promptId: 'production-login-factory-location',
    choices: { east: 'production-login-factory-east', south: 'production-login-factory-south' },
  },
  {
    name: 'line',
    promptId: 'production-login-factory-line',
    choices: { 1: 'production-login-line-one', 2: 'production-login-line-two' },
  },
  {
    name: 'process',
    promptId: 'production-login-test-process',
    choices: { aging: 'production-login-process-aging', burnin: 'production-login-process-burnin' },
  },
  { name: 'station', promptId: 'production-login-test-position', placeholderId: 'production-login-test-station' },
];

const EMPTY: FactoryLogin = { employeeId: '', location: '', line: '', process: '', station: '' };
const LETTERS_AND_DIGITS = /^[a-z\d]+$/i;

function findFlaw({ name, promptId }: LoginField, login: FactoryLogin): MessageId | undefined {
  const text = login[name].trim();
  if (!text) return promptId;
  return name === 'employeeId' && !LETTERS_AND_DIGITS.test(text) ? 'production-login-alnum-only' : undefined;
}

/**
 * The view in which the operator says who works where, because that goes into every result. Coming here again signs
 * out.
 */
export function LoginView() {
  const format = useProductionText();
  const navigate = useNavigate();
  useEffect(signOut, []);
  const formId = useId();
  const [login, setLogin] = useState(EMPTY);
  const [isReviewed, setReviewed] = useState(false);
  const [isWaiting, setWaiting] = useState(false);

  async function submit(event: FormEvent): Promise<void> {
    event.preventDefault();
    setReviewed(true);
    if (isWaiting || FIELDS.some((field) => findFlaw(field, login))) return;
    setWaiting(true);
    const trimmed = { ...login, employeeId: login.employeeId.trim(), station: login.station.trim() };
    const failureId = await signIn(trimmed);
    setWaiting(false);
    if (failureId) {
      toast.error(format({ id: failureId }));
      return;
    }
    beginStatistics();
    toast.success(format({ id: 'production-login-success' }));
    operatorAtom.set(trimmed);
    await navigate(`/${getFirstRoute()}`, { replace: true });
  }

  return (
    <div className="production-login">
      <form noValidate onSubmit={submit}>
        <h2>{format({ id: 'production-login-title' })}</h2>
        {FIELDS.map((field) => {
          const { name, promptId, placeholderId, choices } = field;
          const id = `${formId}-${name}`;
          const flawId = findFlaw(field, login);
          // Whether the flaw is shown yet. A wrong letter is told at once, a field that is still empty only when the
          // operator signs in.
          const shownFlaw = flawId && (isReviewed || flawId !== promptId) ? format({ id: flawId }) : undefined;
          const change = (value: string) => setLogin((old) => ({ ...old, [name]: value }));
          return (
            <div key={name} className="field">
              <label htmlFor={id}>{format({ id: promptId })}</label>
              {choices ? (
                <Select
                  id={id}
                  data-field={name}
                  value={login[name] || undefined}
                  status={shownFlaw ? 'error' : undefined}
                  options={Object.entries(choices).map(([value, labelId]) => ({
                    value,
                    label: format({ id: labelId }),
                  }))}
                  onChange={change}
                />
              ) : (
                <KitInput
                  id={id}
                  name={name}
                  autoFocus={name === 'employeeId'}
                  autoComplete="off"
                  placeholder={placeholderId && format({ id: placeholderId })}
                  value={login[name]}
                  status={shownFlaw ? 'error' : undefined}
                  onChange={({ target }) => change(target.value)}
                />
              )}
              {shownFlaw && <span className="flaw">{shownFlaw}</span>}
            </div>
          );
        })}
        <div className="answers">
          {window.desktopBridge && (
            <KitButton onClick={() => window.desktopBridge?.winClose()}>
              {format({ id: 'production-login-exit' })}
            </KitButton>
          )}
          <KitButton type="primary" htmlType="submit" loading={isWaiting}>
            {format({ id: 'production-login-btn' })}
          </KitButton>
        </div>
      </form>
    </div>
  );
}
