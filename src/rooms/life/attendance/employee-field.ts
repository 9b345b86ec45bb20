/*
 * Builds the choice of an employee, with the id as text for its value; without a reply the list is
 * empty.
 */
import { pickField } from '../../../shell/kit/form-fields';
import type { RegisterSource } from './register';

/** Which employee something is about. */
export function employeeField({ reply }: RegisterSource) {
  const choices = (reply?.employees ?? []).map(({ id, name }) => ({ value: String(id), label: name }));
  return pickField('attEmpNamePh', choices);
}
