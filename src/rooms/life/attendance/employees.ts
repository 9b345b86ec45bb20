/*
 * Lists the employees and lets them be added, changed and removed through one recordCard. The same
 * form serves a new employee and an edited one, and the second argument of save tells which it is.
 */
import { textField } from '../../../shell/kit/form-fields';
import { recordCard } from '../../../shell/kit/record-card';
import { facts } from '../../../shell/kit/row-texts';
import { filledIn } from '../../../util/record';
import type { RegisterSource } from './register';

/** Who works there. With an employee go their records. */
export const employees = (source: RegisterSource) =>
  recordCard({
    title: 'attEmpTitle',
    id: 'attEmployees',
    source,
    list: (register) => register.employees,
    row: ({ name, department, task, workplace, job }) => ({
      title: name ?? '',
      details: facts(department, task, workplace, job),
    }),
    // Only the id is sent; nothing is taken out of the shown records here.
    remove: ({ id }) => window.BexaroPlatform?.deleteAttendanceEmployee(id),
    edit: {
      label: 'attEdit',
      // Fields the employee lacks become empty text, so each input of the form gets a value.
      fill: ({ name = '', department = '', task = '', workplace = '', job = '' }) => ({
        name,
        department,
        task,
        workplace,
        job,
      }),
    },
    form: {
      fields: {
        name: textField('attEmpNamePh', { required: true, maxLength: 80 }),
        department: textField('attEmpDeptPh', { maxLength: 80 }),
        task: textField('attEmpTaskPh', { maxLength: 200 }),
        workplace: textField('attEmpWorkplacePh', { maxLength: 120 }),
        job: textField('attEmpJobPh', { maxLength: 120 }),
      },
      button: 'attEmpAddBtn',
      opener: 'attEmpOpen',
      // With an edited employee the update goes to that id, otherwise a new one is saved. Empty
      // fields are left out in both cases.
      save: (employee, edited) =>
        edited
          ? window.BexaroPlatform?.updateAttendanceEmployee(edited.id, filledIn(employee))
          : window.BexaroPlatform?.saveAttendanceEmployee(filledIn(employee)),
    },
    texts: {
      empty: 'attEmpEmpty',
      saved: 'attEmpSaved',
      removed: 'attEmpDeleted',
      failed: 'attFailed',
      loadFailed: null,
    },
  });
