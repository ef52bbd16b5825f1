// The pages on which a customer chooses among the deals in short-term bills. The program shows them above its chart and
// its list, and asks for them by one address.
#include "server/Routes.h"

namespace house
{
namespace
{
constexpr std::string_view kList = "12"; // the page above the list

// ShowChoices fills the two %s in order: the extra checkbox, then the value of isList. The
// script's program constant is defined by the script that MakePage puts after this body, so the
// form is read in only on load. A selection has three parts joined by dashes: term, bills and
// kinds. From the term 10,30,90 the first number is skipped, and 30 and 90 fill the fields. For
// the list, the kinds end with a flag, 0 for cancelled deals only, so 1,2,0 ticks both kinds and
// the extra box.
constexpr const char* kForm = R"(
<style>
  body {margin: 4px 8px}
  p {margin: 3px 0}
  input[type=number] {width: 4em}
  label {margin-right: .8em; white-space: nowrap}
</style>
<form>
<p>天期：<input type=number name=from min=1 max=365> ~ <input type=number name=to min=1 max=365> 天
<span id=date></span>
<p>标的：
<label><input type=checkbox name=bill value=1>CP1</label><label><input type=checkbox name=bill value=2>CP2</label>
<label><input type=checkbox name=bill value=3>BA</label><label><input type=checkbox name=bill value=4>NCD</label>
<label><input type=checkbox name=bill value=5>ABCP</label>
<p>类别：
<label><input type=checkbox name=kind value=1>卖断</label><label><input type=checkbox name=kind value=2>RP卖出</label>
%s<button>查询</button>
</form>
<script>
const form = document.forms[0], isList = %s;
const numbers = list => list.split(',');
const chosen = name => [...form[name]].filter(box => box.checked).map(box => box.value);
const check = (name, values) => form[name].forEach(box => box.checked = values.includes(box.value));
function chgTradeDateChange(date) { document.getElementById('date').textContent = '资料日期：' + date; }
function Send() {
    const term = form.from.value && form.to.value ? '10,' + form.from.value + ',' + form.to.value : '';
    const kinds = chosen('kind');
    if (isList) {
        if (kinds.length) kinds.push(form.cancelled.checked ? 0 : 1);
        program.SetChequeSelectionToOwner(term, chosen('bill').join(), kinds.join());
    } else program.SetChequeSelection(term, chosen('bill').join(), kinds.join());
}
form.onsubmit = event => (event.preventDefault(), Send());
addEventListener('load', () => {
    if (!program) return;
    const [term, bills, kinds] = (isList ? program.GetChequeSelection2() : program.GetChequeSelection()).split('-');
    [, form.from.value, form.to.value] = numbers(term);
    check('bill', numbers(bills));
    check('kind', isList ? numbers(kinds).slice(0, -1) : numbers(kinds));
    if (isList) form.cancelled.checked = numbers(kinds).at(-1) === '0';
    Send();
});
</script>)";

// One address gives both pages, and "c" tells which. The list page has the extra checkbox, and its
// script must know so, since form.cancelled does not exist on the other page.
WebReply ShowChoices(const Visit& visit)
{
    const bool isList = visit.Get("c") == kList;
    return MakePage(isList ? "票券明细" : "票券成交利率",
                    Format(kForm,
                           isList ? "<label><input type=checkbox name=cancelled>只看取消</label>" : "",
                           isList ? "true" : "false"));
}

constexpr Route kRoutes[] = {{"/kyroweb/kyv1.aspx", ShowChoices}};
} // namespace

Routes GetBillRoutes() { return kRoutes; }
} // namespace house
