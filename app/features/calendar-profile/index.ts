export { CalendarBabyEditController, type NewCalendar } from './creation/calendar-baby-edit-controller.ts'
export { default as ChildForm } from './creation/ChildForm.vue'
export { CalendarCreateController, type Choosing } from './roles/calendar-create-controller.ts'
export { default as RolesView } from './roles/RolesView.vue'
