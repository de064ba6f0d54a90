/*
 * Shows signature fields in a fake form and checks when an empty one blocks submission and which
 * values count as a picture.
 */
import { expect, it } from 'vitest';
import { openFakeForm } from './fake-form';
import { SignControl } from './sign-control';

it('a required signature has to be there, also where the form is read-only', () => {
  const form = openFakeForm();
  const control = form.show(SignControl, { title: '签名', notnull: 1, display: 'readonly' });
  expect([control.required, control.submitValidate(true), form.toasts()]).toEqual([
    true,
    false,
    ['签名不可为空'],
  ]);
  // Signing fills value and text alike, so the control that was just refused now passes.
  control.sign('data:image/png;base64,AA==');
  expect([control.submitValidate(true), control.datas.text]).toEqual([true, 'data:image/png;base64,AA==']);
});

it('only a picture that lies in the value is shown', () => {
  const { show } = openFakeForm();
  const shown = ['data:image/png;base64,AA==', 'https://elsewhere.example/a.png', ''].map(
    (value) => show(SignControl, { value }).picture,
  );
  // The https address gives undefined, since a picture has to begin with data:image/.
  expect(shown).toEqual(['data:image/png;base64,AA==', undefined, undefined]);
});
