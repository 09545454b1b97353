import { defineTexts } from '../define_texts'

/** The movement library with its categories and teaching files. */
export const workoutMovement = defineTexts({
  'workout.movements.title': ['کتابخانه حرکت‌ها', 'Movement library'],
  'workout.movement.name': ['نام حرکت', 'Movement name'],
  'workout.movement.search_hint': ['جست‌وجوی نام حرکت', 'Search movement name'],
  'workout.movement.search_scope': [
    'فقط در دسته «{name}» جست‌وجو می‌شود.',
    'Searches only the category “{name}”.',
  ],
  'workout.movement.page_search_hint': [
    'جست‌وجو فقط در همین صفحه انجام می‌شود.',
    'Search applies only to the current page.',
  ],
  'workout.movement.page_number': ['صفحه {page}', 'Page {page}'],
  'workout.movement.no_results': ['حرکتی مطابق جست‌وجوی شما پیدا نشد.', 'No movements match your search.'],
  'workout.movement.create': ['ساخت حرکت', 'Create movement'],
  'workout.movement.create_button': ['ساخت حرکت جدید', 'Create new movement'],
  'workout.movement.create_title': ['ساخت حرکت', 'Create movement'],
  'workout.movement.create_first': [
    'اولین حرکت این دسته را بسازید',
    'Create the first movement for this category',
  ],
  'workout.movement.create_category_first': [
    'برای ساخت حرکت، ابتدا همین‌جا با + یک دسته اضافه کنید.',
    'To create a movement, first add a category here using +.',
  ],
  'workout.movement.choose': ['انتخاب حرکت جلسه', 'Choose the session movement'],
  'workout.movement.edit': ['ویرایش', 'Edit'],
  'workout.movement.edit_title': ['ویرایش حرکت', 'Edit movement'],
  'workout.movement.duplicate': [
    'حرکتی با این نام در این دسته وجود دارد.',
    'A movement with this name already exists in this category.',
  ],
  'workout.movement.rename_warning_title': ['هشدار تغییر نام حرکت', 'Movement rename warning'],
  'workout.movement.rename_warning_body': [
    'استفاده از این حرکت بررسی نشد. تغییر نام ممکن است روی برنامه‌های موجود اثر بگذارد. ادامه می‌دهید؟',
    'Usage could not be checked. Renaming may affect existing programs. Continue?',
  ],
  'workout.movement.continue': ['ادامه', 'Continue'],
  'workout.movement.used_title': ['حرکت در برنامه‌ها استفاده شده است', 'Movement is used in programs'],
  'workout.movement.used_body': [
    'این حرکت در {count} بخش از برنامه‌ها یا تخصیص‌ها استفاده شده است. ادامه می‌دهید؟',
    'This movement is used in {count} program {count:section or assignment|sections or assignments}. Continue?',
  ],
  'workout.movement.apply_everywhere': ['اعمال تغییر در همه‌جا', 'Apply change everywhere'],
  'workout.movement.delete_title': ['حذف حرکت', 'Delete movement'],
  'workout.movement.delete_body': [
    'حرکت «{name}» حذف شود؟ اگر در برنامه یا تخصیص استفاده شده باشد، سرور حذف را رد می‌کند.',
    'Delete {name}? The server will reject deletion if it is used in a program or assignment.',
  ],
  'workout.movement.used_cannot_delete': [
    'این حرکت در {count} برنامه یا تخصیص استفاده شده و قابل حذف نیست.',
    'This movement is used in {count} {count:program or assignment|programs or assignments} and cannot be deleted.',
  ],
  'workout.movement.usage_check_failed': [
    'مشخص نشد که این حرکت استفاده شده است یا نه؛ حرکت حذف نشد.',
    'Could not check whether this movement is used. It was not deleted.',
  ],
  'workout.movement.category_name': ['نام دسته', 'Category name'],
  'workout.movement.add_category': ['افزودن دسته', 'Add category'],
  'workout.movement.no_category': [
    'ابتدا یک دسته برای حرکت‌ها بسازید.',
    'Create a category for movements first.',
  ],
  'workout.movement.select_category': [
    'ابتدا دسته حرکت را انتخاب کنید.',
    'Select a movement category first.',
  ],
  'workout.movement.create_category_title': ['ساخت دسته حرکت', 'Create movement category'],
  'workout.movement.edit_category_title': ['تغییر نام دسته حرکت', 'Rename movement category'],
  'workout.movement.rename_category': ['تغییر نام', 'Rename'],
  'workout.movement.category_duplicate': [
    'دسته‌ای با این نام وجود دارد.',
    'A category with this name already exists.',
  ],
  'workout.movement.delete_category': ['حذف دسته', 'Delete category'],
  'workout.movement.delete_category_title': ['حذف دسته', 'Delete category'],
  'workout.movement.delete_category_body': [
    'دسته فقط وقتی قابل حذف است که حرکتی نداشته باشد.',
    'A category can only be deleted when it has no movements.',
  ],
  'workout.movement.category_not_empty': [
    'این دسته قابل حذف نیست؛ {count} حرکت داخل آن قرار دارد.',
    'This category cannot be deleted because it contains {count} {count:movement|movements}.',
  ],
  'workout.movement.attachment_count': ['فایل آموزشی: {n}', 'Teaching files: {n}'],
  'workout.movement.attachments_empty': ['هنوز فایل آموزشی اضافه نشده است.', 'No teaching files yet.'],
  'workout.movement.add_attachment': ['افزودن تصویر یا ویدیوی آموزشی', 'Add teaching image or video'],
  'workout.movement.add_image': ['افزودن تصویر', 'Add image'],
  'workout.movement.add_video': ['افزودن ویدیو', 'Add video'],
  'workout.movement.attachment_size_hint': [
    'حجم هر فایل پس از پردازش حداکثر ۱۰۰ مگابایت است.',
    'Each processed file can be up to 100 MB.',
  ],
  'workout.movement.file_type_mismatch': [
    'نوع فایل با گزینه انتخاب‌شده مطابقت ندارد.',
    'The file type does not match the option you chose.',
  ],
  'workout.movement.already_attached': ['این فایل قبلاً پیوست شده است.', 'This file is already attached.'],
  'workout.movement.attachment_actions': ['گزینه‌های فایل', 'File actions'],
  'workout.movement.primary_attachment': ['فایل آموزشی اصلی', 'Primary teaching file'],
  'workout.movement.set_primary': ['انتخاب به‌عنوان فایل اصلی', 'Make primary file'],
  'workout.movement.delete_attachment_title': ['حذف فایل آموزشی', 'Delete teaching file'],
  'workout.movement.delete_attachment_body': [
    'این فایل از حرکت حذف شود؟',
    'Remove this file from the movement?',
  ],
})
